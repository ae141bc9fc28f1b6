import { fromBase64, toBase64 } from '../base64.ts';
import type { MobilePlugins, NativeRecorderChunk, NativeRecorderSession } from '../mobile.ts';
import { openPhoneMicrophone, type PhoneMicrophone } from './phoneMicrophone.ts';
import type { HostDouble } from './plugins.ts';

type Input<
  Plugin extends keyof MobilePlugins,
  Method extends keyof MobilePlugins[Plugin],
> = MobilePlugins[Plugin][Method] extends (input: infer Passed) => unknown ? Passed : never;

/** Files on the phone, by path. */
export type PhoneFiles = Map<string, Blob>;

/** A session of the phone's recorder, with all chunks. */
export interface PhoneSession {
  chunks: NativeRecorderChunk[];
  /** What the recorder reports about the session. */
  is: NativeRecorderSession;
  /** The complete recording in Base64. Set once the recorder has stopped. */
  file?: string;
}

interface RecorderSettings {
  /** Sessions of an earlier page. The phone may still be recording one of them. */
  left?: PhoneSession[];
  /** Whether the recorder uses the browser's microphone, in addition to the sound that the test provides. */
  hasMicrophone?: boolean;
}

/** Simulates the phone's recorder, which keeps each session until the client discards it. */
export function nativeRecorder(
  files: PhoneFiles,
  emit: HostDouble['emit'],
  { left = [], hasMicrophone = false }: RecorderSettings,
) {
  const sessions = new Map(left.map((session) => [session.is.sessionId, session]));
  for (const { is, file } of left)
    if (is.filePath && file) files.set(is.filePath, new Blob([fromBase64(file)]));
  let microphone: PhoneMicrophone | undefined;
  let current = left.find(({ is }) => is.active)?.is.sessionId ?? '';
  let started = left.length;
  let sampleRate = 16_000;
  const session = () => sessions.get(current)!;
  const setState = (state: string) => void Object.assign(session().is, { state });
  /** Records the next samples. With `firesEvent` set to false, the event for the client gets lost. */
  function capture(samples: Int16Array, { firesEvent = true } = {}): void {
    const { chunks, is } = session();
    if (!is.active || is.state !== 'recording') return;
    is.lastSeq += 1;
    is.durationMs += (samples.length * 1000) / sampleRate;
    const data = toBase64(new Uint8Array(samples.slice().buffer));
    const chunk = { sessionId: current, seq: is.lastSeq, data, level: 0.5, sampleRate };
    chunks.push(chunk);
    if (firesEvent) emit('NativeRecorder', 'chunk', chunk);
  }
  return {
    capture,
    /** Ends the application during a recording, as the system may do. Returns the sessions that the next page finds. */
    async kill(): Promise<PhoneSession[]> {
      const recordings = [...sessions.values()].map(async ({ is, chunks }) => {
        is.active = false;
        const file = files.get(is.filePath ?? '');
        return { chunks, is, file: file && toBase64(new Uint8Array(await file.arrayBuffer())) };
      });
      return Promise.all(recordings);
    },
    behaviour: {
      async start(settings: Input<'NativeRecorder', 'start'>) {
        sampleRate = settings.sampleRate;
        started += 1;
        current = `session-${started}`;
        const is = { sessionId: current, active: true, state: 'recording' };
        sessions.set(current, { chunks: [], is: { ...is, durationMs: 0, lastSeq: 0 } });
        if (hasMicrophone) microphone = await openPhoneMicrophone(sampleRate, capture);
        return { sessionId: current };
      },
      pause() {
        microphone?.recorder.pause();
        setState('paused');
      },
      resume() {
        microphone?.recorder.resume();
        setState('recording');
      },
      async stop() {
        const { chunks, is } = session();
        const filePath = `/recordings/${current}.m4a`;
        const recordedSound = new Blob(chunks.map(({ data }) => fromBase64(data)));
        files.set(filePath, (await microphone?.close()) ?? recordedSound);
        Object.assign(is, { active: false, state: 'stopped', filePath });
        return { filePath, durationMs: is.durationMs, lastSeq: is.lastSeq };
      },
      readChunks({ sessionId, afterSeq, limit }: Input<'NativeRecorder', 'readChunks'>) {
        const later = sessions.get(sessionId)!.chunks.filter(({ seq }) => seq > afterSeq);
        return { chunks: later.slice(0, limit), hasMore: later.length > limit };
      },
      ack: () => undefined,
      discard: ({ sessionId }: Input<'NativeRecorder', 'discard'>) =>
        void sessions.delete(sessionId),
      listSessions: () => ({ sessions: [...sessions.values()].map(({ is }) => is) }),
    },
  };
}

/** A plugin that writes files one chunk at a time. */
export function recordingFiles(files: PhoneFiles) {
  const open = new Map<string, { path: string; parts: BlobPart[] }>();
  let count = 0;
  return {
    begin({ filename }: Input<'RecordingLocalFile', 'begin'>) {
      const id = `file-${(count += 1)}`;
      open.set(id, { path: `/recordings/${filename}`, parts: [] });
      return { id };
    },
    append({ id, data }: Input<'RecordingLocalFile', 'append'>) {
      open.get(id)?.parts.push(fromBase64(data));
      return { ok: open.has(id) };
    },
    finalizeRecording({ id }: Input<'RecordingLocalFile', 'finalizeRecording'>) {
      const { path, parts } = open.get(id)!;
      files.set(path, new Blob(parts));
      return { path };
    },
    discard: ({ id }: Input<'RecordingLocalFile', 'discard'>) => void open.delete(id),
  };
}
