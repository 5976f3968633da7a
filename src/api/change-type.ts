/** Which way an account's movement goes: anything but a gain takes away. */
export const changeTypes = { gain: 1, loss: 2 } as const
