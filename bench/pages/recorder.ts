import { openDB, unwrap } from 'idb';
import type { CaptureFrame } from '#features/realtime/audio/captureWorklet.ts';
import workletUrl from '#features/realtime/audio/captureWorklet.ts?worker&url';

const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
const socket = new WebSocket(
  `ws://localhost:${new URLSearchParams(location.search).get('recorder')}`,
);
const database = await openDB('recording', 1, {
  upgrade(opened) {
    opened.createObjectStore('file', { autoIncrement: true });
    opened.createObjectStore('frames', { autoIncrement: true });
  },
});

const format = { mimeType: 'audio/webm;codecs=opus', audioBitsPerSecond: 64_000 };

/** Live audio that was not stored yet. */
let frames: ArrayBuffer[] = [];

/** Records the whole file, and stores each second of it together with the live audio of that second. */
const file = new MediaRecorder(stream, format);
file.ondataavailable = ({ data }) => {
  const stores = ['file', 'frames'];
  const second = unwrap(database).transaction(stores, 'readwrite', { durability: 'strict' });
  second.objectStore('file').put(data);
  for (const frame of frames) second.objectStore('frames').put(frame);
  second.commit();
  frames = [];
};
file.start(1000);

/**
 * The client also records segments that can be played separately, so this page encodes the sound a second time, too.
 */
new MediaRecorder(stream, format).start();

const context = new AudioContext({ sampleRate: 16_000, latencyHint: 0.2 });
await context.audioWorklet.addModule(workletUrl);
const live = new AudioWorkletNode(context, 'vorlane-realtime-audio-capture', { channelCount: 1 });
live.port.onmessage = ({ data: { pcm } }: MessageEvent<CaptureFrame>) => {
  frames.push(pcm);
  socket.send(pcm);
};
const silence = new GainNode(context, { gain: 0 });
context.createMediaStreamSource(stream).connect(live).connect(silence).connect(context.destination);
document.title = 'Recording';
