import { ref, shallowRef } from 'vue'
import { useAction } from '@/hooks'
import { onShow } from '@/kit/pages'

/** What a game has the player do today. Back from a task, they see that it is done. */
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
