/** What our part of Android's manifest asks for, and the last version that needs it. Plugins bring manifests of their own. */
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
  { name: 'WRITE_CONTACTS' }, // the contacts plugin asks for both at once
  { name: 'POST_NOTIFICATIONS' },
  { name: 'VIBRATE' },
]

/** What plugins and their libraries may add, and no call of ours needs. Google Play refuses it, or asks for a reason. */
export const refusedPermissions = ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO', 'SCHEDULE_EXACT_ALARM']
