import { ref, shallowRef } from 'vue'
import { onShow } from '@/kit/pages'

/**
 * Returns the daily tasks of a mini-game, and the action `onRenwu`, which opens their popup. The tasks load again when
 * the player returns from one of them, so that it is shown as done.
 */
export function useDayTasks<Tasks>(load: () => Promise<{ data: Tasks }>) {
  const tasks = shallowRef<Tasks>()
  const isTasksOpen = ref(false)
  const loadTasks = async () => void (tasks.value = (await load()).data)
  async function onRenwu() {
    await loadTasks()
    isTasksOpen.value = true
  }
  onShow(() => {
    if (isTasksOpen.value) void loadTasks().catch(() => {})
  })
  return { tasks, isTasksOpen, onRenwu }
}
