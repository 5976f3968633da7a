// Makes the films that the sandbox shows in its live rooms, one minute each: `npx tsx scripts/make-live-videos.ts`.
// Needs ffmpeg.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { emojiCodePointsOf } from '../sandbox/pictures/picture-urls.ts'
import { emojiMimeType, readEmoji } from '../sandbox/pictures/draw.ts'
import { toDataUrl } from '../sandbox/pictures/paint.ts'
import { findChromium } from './chromium.mjs'

/**
 * `drawMoment` and the beats of `createTune` are laid out for exactly 60 seconds, so another
 * length needs changes there, too.
 */
const seconds = 60
const framesPerSecond = 12
/**
 * Each key becomes the name of a film. A show needs six `things`, since each is shown for ten of
 * the 60 seconds.
 */
const shows = {
  orchard: {
    host: '👩‍🌾',
    things: ['🍓', '🍑', '🥭', '🍍', '🍇', '🍒'],
    sign: '今早采摘',
    ground: 'linear-gradient(#8fd3ff 0%, #d9f3ff 42%, #9ed67a 42%, #5da84c 100%)',
    back: ['🌳', '🌳', '🌲', '🌳'],
    table: '#b77a45',
  },
  studio: {
    host: '💁‍♀️',
    things: ['🧥', '👗', '🎒', '👜', '🎧', '👟'],
    sign: '新品上架',
    ground: 'linear-gradient(#ffe9dc 0%, #ffd3c2 60%, #d99f8a 60%, #c98770 100%)',
    back: ['🪴', '👚', '👖', '🪴'],
    table: '#f6ede6',
  },
}

/**
 * Returns the picture as a data URL, so the page loads nothing from elsewhere. A missing picture
 * stops the script instead of leaving a gap in the film.
 */
const emojiUrl = (emoji: string) => {
  const content = readEmoji(emojiCodePointsOf(emoji))
  if (!content) throw new Error(`no picture of ${emoji}`)
  return toDataUrl(emojiMimeType(content), content)
}

/**
 * The order of the elements decides what covers what: the table hides the host's lower edge, and
 * the row and the shown thing lie on top of it. The clock's centre is 42 px from each side, and
 * the marks and the hand turn around that point.
 */
const pageMarkup = ({ host, things, sign, ground, back, table }: (typeof shows)['orchard']) => `
  <style>
    body { position: relative; overflow: hidden; width: 360px; height: 780px; margin: 0; background: ${ground};
      font-family: 'Noto Sans CJK SC', sans-serif }
    img { position: absolute }
    .back { top: 226px; width: 108px; filter: saturate(.8) brightness(1.04) }
    #host { top: 226px; left: 54px; width: 252px; transform-origin: 50% 100% }
    .table { position: absolute; top: 462px; width: 100%; height: 318px; background: linear-gradient(#fff3, #0003), ${table}; box-shadow: 0 -6px 0 #0002 inset, 0 -10px 24px #0003 }
    .row { top: 436px; width: 58px }
    #thing { top: 352px; left: 196px; width: 132px }
    .clock { position: absolute; top: 120px; right: 16px; width: 84px; height: 84px; border: 5px solid #fff; border-radius: 50%;
      background: #fffd; box-shadow: 0 4px 12px #0003 }
    #hand { position: absolute; bottom: 42px; left: 40px; width: 4px; height: 34px; border-radius: 2px; background: #f0271a; transform-origin: 50% 100% }
    #digits { position: absolute; bottom: 10px; width: 100%; color: #333; font-size: 19px; font-weight: 700; text-align: center }
    .mark { position: absolute; top: 2px; left: 41px; width: 2px; height: 7px; background: #777; transform-origin: 50% 40px }
    .sign { position: absolute; top: 224px; right: 16px; width: 94px; padding: 5px 0; border-radius: 8px; background: #f0271a; color: #fff;
      font-size: 17px; font-weight: 700; text-align: center }
  </style>
  ${back.map((emoji, index) => `<img class="back" style="left: ${index * 88 - 12}px" src="${emojiUrl(emoji)}">`).join('')}
  <img id="host" src="${emojiUrl(host)}">
  <div class="table"></div>
  ${things.map((emoji, index) => `<img class="row" style="left: ${8 + index * 58}px" src="${emojiUrl(emoji)}">`).join('')}
  <img id="thing">
  <div class="clock">${Array.from({ length: 12 }, (_, mark) => `<i class="mark" style="transform: rotate(${mark * 30}deg)"></i>`).join('')}
    <b id="digits"></b><i id="hand"></i></div>
  <div class="sign">${sign}</div>`

/** Draws the show as it looks at a given second. All movements end where they began, so that the film can repeat. */
function drawMoment([time, things]: [number, string[]]) {
  // Playwright runs this function inside the page, so it may use only its argument and the page's
  // own objects.
  const find = (id: string) => document.getElementById(id)!
  // `times` has to be a whole number: the sine is then 0 at second 0 and again at second 60. With
  // 7 and 7, the host sways seven times per film, by up to 7 px to each side.
  const wave = (times: number, size: number) => Math.sin((time / 60) * 2 * Math.PI * times) * size
  find('host').style.transform = `translate(${wave(7, 7)}px, ${wave(20, 3)}px) rotate(${wave(11, 2.4)}deg)`
  find('hand').style.transform = `rotate(${Math.floor(time) * 6}deg)`
  find('digits').textContent = `:${String(Math.floor(time)).padStart(2, '0')}`
  const secondsShown = time % 10
  // A thing grows during its first 0.4 seconds and shrinks during its last 0.4. At second 10.2 the
  // size is 0.2 × 2.5 = 0.5, and at second 10 it is 0, which hides the change to the next picture.
  const size = Math.max(0, Math.min(1, secondsShown * 2.5, (10 - secondsShown) * 2.5))
  const thing = find('thing') as HTMLImageElement
  const src = things[Math.floor(time / 10)]
  if (thing.src !== src) thing.src = src
  thing.style.transform = `translateY(${wave(24, 5)}px) scale(${size}) rotate(${wave(15, 9)}deg)`
  // `evaluate` waits for this promise, so the screenshot isn't taken before a new picture can be
  // painted.
  return thing.decode()
}

/** Returns a quiet tune for the film: one minute of plucked notes in 24 bars. */
function createTune() {
  const rate = 32_000
  const sound = new Float32Array(rate * seconds)
  // Notes are numbered in semitones as in MIDI, where 69 is 440 Hz. The first one, 57, is twelve
  // lower and so gives 220 Hz.
  const chords = [
    [57, 64, 69, 72, 76],
    [53, 60, 65, 69, 72],
    [48, 60, 64, 67, 72],
    [55, 62, 67, 71, 74],
  ]
  // 192 beats are 24 bars of eight, each beat 10,000 samples long. The four chords take 32 beats
  // and fit in exactly six times, so the end leads back to the beginning.
  for (let beat = 0; beat < 192; beat++) {
    const chord = chords[Math.floor(beat / 8) % 4]
    // A bar opens with the chord's lowest note. The other beats follow a pattern that moves on by
    // one place every four bars: beat 1 reads place 1 and plays 69, while beat 33, on the same
    // chord, reads place 2 and plays 72.
    const note = beat % 8 ? chord[[0, 2, 3, 4, 3, 2, 4, 1][(beat + Math.floor(beat / 32)) % 8]] : chord[0]
    const pitch = 440 * 2 ** ((note - 69) / 12)
    // A note lasts 38,400 samples, almost four beats, so up to four notes sound together and have
    // to be added up.
    for (let offset = 0; offset < rate * 1.2; offset++) {
      const phase = (2 * Math.PI * pitch * offset) / rate
      const tone = Math.sin(phase) + 0.3 * Math.sin(2 * phase) * Math.exp(-offset / 3000)
      // The remainder carries the ends of the last notes over to the start of the film, so that no
      // note breaks off when it repeats.
      const index = Math.floor((beat * rate * seconds) / 192 + offset) % sound.length
      // The rise over 100 samples prevents a click at the start of a note. One note reaches at
      // most 1.3 × 0.12 = 0.156, so four together stay below the limit of 1.
      sound[index] += tone * Math.exp(-offset / 7000) * Math.min(1, offset / 100) * 0.12
    }
  }
  return { rate, sound: Buffer.from(sound.buffer) }
}

const { rate, sound } = createTune()
const tune = `${process.env.TMPDIR ?? '/tmp'}/live-film.f32`
// Both encoders read this file, so it must be complete before they start.
writeFileSync(tune, sound)

const browser = await chromium.launch({ executablePath: findChromium() })
await Promise.all(
  Object.entries(shows).map(async ([name, show]) => {
    // Gives pictures of 540 × 1170 pixels. Both numbers must be even for the encoder's `yuv420p`.
    const page = await browser.newPage({ viewport: { width: 360, height: 780 }, deviceScaleFactor: 1.5 })
    await page.setContent(pageMarkup(show))
    await page.evaluate('globalThis.__name = (it) => it') // tsx adds calls of `__name`, a function that the page lacks
    const things = show.things.map(emojiUrl)
    // Playback can begin only at a key frame, so the film gets one every two seconds. The sound is delayed by 32 ms,
    // since the encoder moves it to a time before 0, which would shift the whole film.
    const encoder = spawn(
      'ffmpeg',
      [
        ...`-y -loglevel error -f image2pipe -c:v mjpeg -framerate ${framesPerSecond} -i -`.split(' '),
        ...`-itsoffset 0.032 -f f32le -ar ${rate} -ac 1 -i ${tune} -t ${seconds}`.split(' '),
        ...'-c:v libx264 -preset slow -tune animation -profile:v high -pix_fmt yuv420p -crf 36 -bf 0'.split(' '),
        ...`-g ${2 * framesPerSecond} -keyint_min ${2 * framesPerSecond} -sc_threshold 0 -c:a aac -b:a 32k`.split(' '),
        ...'-movflags frag_keyframe+empty_moov+default_base_moof+skip_trailer -f mp4'.split(' '),
        `sandbox/live/${name}.mp4`,
      ],
      { stdio: ['pipe', 'inherit', 'inherit'] },
    )
    // The time comes from the frame's number, not from a clock, so slow drawing doesn't change the
    // film's speed. The last of the 720 frames shows second 59.92, and the repeated film goes on
    // with second 0.
    for (let frame = 0; frame < seconds * framesPerSecond; frame++) {
      await page.evaluate(drawMoment, [frame / framesPerSecond, things] as [number, string[]])
      const picture = await page.screenshot({ type: 'jpeg', quality: 95 })
      // `write` returns false when its buffer is full. Waiting for `drain` keeps pictures from
      // piling up in memory while ffmpeg is slower than the browser.
      if (!encoder.stdin.write(picture)) await once(encoder.stdin, 'drain')
    }
    // The end of the input tells ffmpeg that no more frames follow. It then finishes the file and
    // exits, which the next line waits for.
    encoder.stdin.end()
    await once(encoder, 'exit')
  }),
)
await browser.close()
