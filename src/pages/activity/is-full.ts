/** Whether an activity has no free places left. A `limitNum` of 0 means that the number of places is unlimited. */
export const isFull = ({ userNum = 0, limitNum = 0 }: { userNum?: number; limitNum?: number }) =>
  limitNum > 0 && userNum >= limitNum
