import { onScopeDispose, ref } from 'vue'
import { getNetworkType, onNetworkChange } from '@/kit/network'

/** Follows the phone's network. `isConnected` is `undefined` until the network changes for the first time. */
export function useNetworkStatus() {
  const isConnected = ref<boolean>()
  const networkType = ref('WIFI')
  onScopeDispose(
    onNetworkChange((change) => {
      console.log('network', change)
      isConnected.value = change.isConnected
      networkType.value = change.networkType
    }),
  )
  void getNetworkType().then((type) => (networkType.value = type))
  return { isConnected, networkType }
}
