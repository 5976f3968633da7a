import { defineAsyncComponent, type Component } from 'vue'
import { fetchWithRetry } from './network'

/**
 * Creates a component whose file is loaded when the component is first rendered. If that fails, the file is loaded
 * again when the network is back, or after a minute.
 */
export const lateComponent = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent(() => fetchWithRetry(load))
