import { defineAsyncComponent, type Component } from 'vue'
import { fetchPart } from './network'

/** A component that nobody waits for, or that has its place on the page: it comes as soon as the network lets it. */
export const latePart = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent(() => fetchPart(load))
