/**
 * Permissions in the app's own Android manifest. `maxSdkVersion` is the last API level that needs the permission: 29 is
 * Android 10, 32 is Android 12L. The manifests of plugins may add others.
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
  { name: 'WRITE_CONTACTS' }, // the contacts plugin always requests both permissions, to read and to write
  { name: 'POST_NOTIFICATIONS' },
  { name: 'VIBRATE' },
]

/**
 * Permissions that are removed from the built app. Plugins and their libraries may add them although the app never uses
 * them, and Google Play refuses them or asks for a reason.
 */
export const refusedPermissions = ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO', 'SCHEDULE_EXACT_ALARM']
