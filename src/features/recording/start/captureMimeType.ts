const aac = 'audio/mp4;codecs=mp4a.40.2';
const opus = ['audio/webm;codecs=opus', 'audio/webm'];

/** What the browser can record in. Every device plays AAC; a programme is transcribed first of all, which Opus suits. */
export function captureMimeType({ isProgram }: { isProgram: boolean }): string | undefined {
  const { MediaRecorder: Recorder, navigator } = globalThis;
  if (!Recorder || !navigator.mediaDevices) return undefined;
  return (isProgram ? [...opus, aac] : [aac, ...opus]).find((type) =>
    Recorder.isTypeSupported(type),
  );
}
