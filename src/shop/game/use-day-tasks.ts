import { ref, shallowRef } from 'vue'
import { useAction } from '@/hooks'
import { onShow } from '@/kit/pages'

/**
 * Loads the tasks of the day in a mini-game. When the player returns from a task, they are loaded again, so that the
 * task is shown as done.
 */
export function useDayTasks<Tasks>(load: () => Promise<{ data: Tasks }>) {
  const tasks = shallowRef<Tasks>()
  const isTasksOpen = ref(false)
  const loadTasks = async () => void (tasks.value = (await load()).data)
  const { run: onRenwu } = useAction(async () => {
    await loadTasks()
    isTasksOpen.value = true
  })
  onShow(() => {
    if (isTasksOpen.value) void loadTasks().catch(() => {})
  })
  return { tasks, isTasksOpen, onRenwu }
}
