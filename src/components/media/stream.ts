/** Whether the web view itself can play streams, as on iPhones and new Android phones. */
const playsStreams = !!document.createElement('video').canPlayType('application/vnd.apple.mpegurl')

/** Whether `src` is the URL of a stream that needs the library hls.js, since the web view can't play it. */
export const needsStreamPlayer = (src: string) => !playsStreams && /\.m3u8($|[?#])/i.test(src)

const fetchHls = () => import('hls.js/light')
/** Loads the stream player in advance, if needed. Called by pages that will soon receive the URL of a stream. */
export const preloadStreamPlayer = () => void (playsStreams || fetchHls().catch(() => {}))

/**
 * Settings for live streams, which keep the video within a few seconds of the live event. A video that lags behind
 * catches up by playing up to 1.2 times as fast. It rarely jumps forward, since each jump discards what has been
 * loaded.
 */
const atLiveEdge = {
  liveSyncDurationCount: 2,
  liveMaxLatencyDurationCount: 10,
  maxLiveSyncPlaybackRate: 1.2,
  backBufferLength: 10,
}

/**
 * Loads a stream into a video element, and returns a function that ends the stream. The caller starts the video by
 * `play()`. `onFailure` is called if the stream can't be loaded or breaks off.
 */
export async function openStream(
  video: HTMLVideoElement,
  src: string,
  onFailure: () => void,
  { isLive = false } = {},
): Promise<() => void> {
  const { default: Hls } = await fetchHls()
  const stream = new Hls(isLive ? atLiveEdge : {})
  stream.on(Hls.Events.ERROR, (_, { fatal, response }) => {
    // Also gives up a live stream that the server no longer has, since the player would otherwise request it forever.
    if (fatal || (isLive && response?.code === 404)) onFailure()
  })
  stream.loadSource(src)
  stream.attachMedia(video)
  return () => stream.destroy()
}
