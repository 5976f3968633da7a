/** Answers that the HTML asked for before the app's script was there, by address. Script and HTML share them in the window. */
const answers = ((window as { earlyAnswers?: Map<string, Promise<Response>> }).earlyAnswers ??= new Map())

function keyOf(address: string) {
  const url = new URL(address, location.href)
  url.searchParams.sort()
  return url.href
}

export function askEarly(address: string, credentials: RequestCredentials): Promise<Response | undefined> {
  const answer = fetch(address, { credentials })
  answers.set(keyOf(address), answer)
  setTimeout(() => answers.delete(keyOf(address)), 10_000) // whoever asks later wants news
  // A failure is told to whoever takes the answer over.
  return answer.then(
    (reply) => reply.clone(),
    () => undefined,
  )
}

/** Each is given out once. */
export function takeEarlyAnswer(address: string): Promise<Response> | undefined {
  const answer = answers.get(keyOf(address))
  answers.delete(keyOf(address))
  return answer
}
