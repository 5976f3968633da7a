/** iPhones and new Androids play streams by themselves. */
const playsStreams = !!document.createElement('video').canPlayType('application/vnd.apple.mpegurl')

/** Whether the address is that of a stream for which the web view needs a player. */
export const needsPlayer = (src: string) => !playsStreams && /\.m3u8($|[?#])/i.test(src)

const loadHls = () => import('hls.js/light')
/** For a page that is about to learn the address of its stream. */
export const expectStream = () => void (playsStreams || loadHls().catch(() => {}))

/**
 * What is shown stays within some seconds of what happens, and what was shown is forgotten. A slow line may lag: it catches
 * up by playing a little faster, since a leap forward throws away what has come, and it would never start.
 */
const atLiveEdge = {
  liveSyncDurationCount: 2,
  liveMaxLatencyDurationCount: 10,
  maxLiveSyncPlaybackRate: 1.2,
  backBufferLength: 10,
}

/** Gives the stream to the video. Answers with what ends it. */
export async function openStream(
  video: HTMLVideoElement,
  src: string,
  fail: () => void,
  { isLive = false } = {},
): Promise<() => void> {
  const { default: Hls } = await loadHls()
  const stream = new Hls(isLive ? atLiveEdge : {})
  stream.on(Hls.Events.ERROR, (_, { fatal, response }) => {
    // Left alone, the player asks for ever for a live that is gone.
    if (fatal || (isLive && response?.code === 404)) fail()
  })
  stream.loadSource(src)
  stream.attachMedia(video)
  return () => stream.destroy()
}
