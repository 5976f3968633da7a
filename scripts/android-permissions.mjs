/**
 * Permissions in the app's own Android manifest. `maxSdkVersion` is the last Android version that needs the permission.
 * Plugins add manifests of their own.
 */
export const androidPermissions = [
  { name: 'ACCESS_NETWORK_STATE' },
  { name: 'ACCESS_COARSE_LOCATION' },
  { name: 'ACCESS_FINE_LOCATION' },
  { name: 'CAMERA' },
  { name: 'RECORD_AUDIO' },
  { name: 'MODIFY_AUDIO_SETTINGS' },
  { name: 'READ_EXTERNAL_STORAGE', maxSdkVersion: 32 },
  { name: 'WRITE_EXTERNAL_STORAGE', maxSdkVersion: 29 },
  { name: 'READ_CONTACTS' },
  { name: 'WRITE_CONTACTS' }, // the contacts plugin always requests both
  { name: 'POST_NOTIFICATIONS' },
  { name: 'VIBRATE' },
]

/**
 * Permissions that plugins and their libraries may add although the app never uses them. Google Play refuses them or
 * asks for a reason.
 */
export const refusedPermissions = ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO', 'SCHEDULE_EXACT_ALARM']
