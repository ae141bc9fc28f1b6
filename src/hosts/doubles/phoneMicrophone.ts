/** The browser's microphone, used as the microphone of a phone. */
export interface PhoneMicrophone {
  /** Records a file in parallel with the samples, as phones do. */
  recorder: MediaRecorder;
  close(): Promise<Blob>;
}

interface TrackProcessor {
  readable: ReadableStream<AudioData>;
}
type TrackProcessorConstructor = new (settings: {
  track: MediaStreamTrack;
  maxBufferSize: number;
}) => TrackProcessor;

const chunksPerSecond = 5;

/** Passes on the sound of a track as mono samples, a fifth of a second each time, until the track ends. */
export async function readSamples(
  track: MediaStreamTrack,
  sampleRate: number,
  onSamples: (samples: Int16Array) => void,
): Promise<void> {
  const { MediaStreamTrackProcessor: Processor } = globalThis as unknown as {
    MediaStreamTrackProcessor: TrackProcessorConstructor;
  };
  const reader = new Processor({ track, maxBufferSize: 1000 }).readable.getReader();
  let pending: number[] = [];
  for (;;) {
    const { done, value: sound } = await reader.read();
    if (done) return;
    const samples = new Float32Array(sound.numberOfFrames);
    sound.copyTo(samples, { planeIndex: 0, format: 'f32-planar' });
    const step = sound.sampleRate / sampleRate;
    sound.close();
    for (let place = 0; place < samples.length; place += step)
      pending.push(samples[Math.floor(place)]! * 32_767);
    const length = sampleRate / chunksPerSecond;
    if (pending.length < length) continue;
    onSamples(Int16Array.from(pending.slice(0, length)));
    pending = pending.slice(length);
  }
}

export async function openPhoneMicrophone(
  sampleRate: number,
  onSamples: (samples: Int16Array) => void,
): Promise<PhoneMicrophone> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const [track] = stream.getAudioTracks();
  void readSamples(track!, sampleRate, onSamples);
  const recorder = new MediaRecorder(stream);
  const file = new Promise<Blob>((resolve) => {
    recorder.ondataavailable = ({ data }) => resolve(data);
  });
  recorder.start();
  return {
    recorder,
    close() {
      recorder.stop();
      track!.stop();
      return file;
    },
  };
}
