import { thrownMessage } from '#base/thrownMessage.ts';
import { fromBase64 } from '#hosts/base64.ts';
import type { MobilePlugins, NativeRecorderSession } from '#hosts/mobile.ts';
import { readMobileFile } from '#hosts/mobileFile.ts';
import { encodePcmWav } from '../audio/wav.ts';
import { deleteNativeSession } from './deleteSessions.ts';
import { endLostRecording } from './endLostRecording.ts';
import {
  answerOfPhone,
  chunksPerRead,
  getNativeRecorderPlugin,
  NATIVE_RECORDER_MIME_TYPE,
} from './recorderPlugin.ts';
import {
  type NativeSessionMetadata,
  readNativeSessionMetadata,
  restoreNativeSessionMetadata,
} from './sessionMetadata.ts';
import { sessionsOfPage } from './sessionsOfPage.ts';

/** A recording that is still on the phone after the application was closed. */
export interface NativeRecoveredSession {
  sessionId: string;
  /** Undefined if the metadata was lost. The owner of the recording is then unknown. */
  identity?: NativeSessionMetadata;
  /**
   * "killed" means that the application was killed during the recording. The file is then made from the recorded
   * chunks.
   */
  kind: 'stopped' | 'killed';
  durationMs: number;
  file: Blob;
}

type Plugin = MobilePlugins['NativeRecorder'];
type RecoveredAudio = Pick<NativeRecoveredSession, 'kind' | 'durationMs' | 'file'>;

const usualSampleRate = 16_000;
const bytesPerSample = 2;

/**
 * Reads the chunks of a recording that was never finished. Uses blobs, because hours of sound may not fit into memory.
 */
async function readKilledSession(plugin: Plugin, sessionId: string): Promise<RecoveredAudio> {
  const pages: Blob[] = [];
  let sampleRate = usualSampleRate;
  let lastSeq = 0;
  let hasMore = true;
  while (hasMore) {
    const page = await plugin.readChunks({ sessionId, afterSeq: lastSeq, limit: chunksPerRead });
    const chunks = page.chunks.filter(({ seq }) => seq > lastSeq);
    pages.push(new Blob(chunks.map(({ data }) => fromBase64(data))));
    sampleRate = chunks.findLast((chunk) => chunk.sampleRate)?.sampleRate ?? sampleRate;
    lastSeq = chunks.at(-1)?.seq ?? lastSeq;
    hasMore = page.hasMore && chunks.length > 0;
  }
  const samples = pages.reduce((size, page) => size + page.size, 0) / bytesPerSample;
  return {
    kind: 'killed',
    durationMs: Math.round((samples * 1000) / sampleRate),
    file: encodePcmWav(pages, sampleRate),
  };
}

async function readSession(
  plugin: Plugin,
  { sessionId, state, filePath, durationMs }: NativeRecorderSession,
): Promise<RecoveredAudio> {
  if (state !== 'stopped' || !filePath) return readKilledSession(plugin, sessionId);
  const file = await readMobileFile(filePath, NATIVE_RECORDER_MIME_TYPE);
  return { kind: 'stopped', durationMs, file };
}

/**
 * Recovers the user's recordings that are still on the phone, except for those that this page already has. `keep` stores
 * a recording here. If it returns true, the recording is deleted from the phone.
 */
export async function recoverNativeRecorderSessions(
  userId: number,
  keep: (session: NativeRecoveredSession) => Promise<boolean>,
  report: (details: Record<string, unknown>) => void,
): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (typeof plugin?.listSessions !== 'function') return;
  const deleteSession = (sessionId: string) => deleteNativeSession(sessionId).catch(() => {});

  async function recover(session: NativeRecorderSession, identity?: NativeSessionMetadata) {
    const { sessionId } = session;
    const details = {
      native_session_state: session.state,
      native_duration_ms: session.durationMs,
      native_last_seq: session.lastSeq,
    };
    try {
      const audio = await readSession(plugin!, session);
      if (audio.durationMs === 0 && audio.kind === 'killed') {
        report({ ...details, native_recovery: 'empty' });
        return await deleteSession(sessionId);
      }
      report({ ...details, native_recovery: audio.kind, recovered_ms: audio.durationMs });
      if (await keep({ sessionId, identity, ...audio })) await deleteSession(sessionId);
      else sessionsOfPage.add(sessionId);
    } catch (failure) {
      report({
        ...details,
        native_recovery: 'failed',
        cause_message: thrownMessage(failure).slice(0, 200),
      });
    }
  }

  await Promise.all([restoreNativeSessionMetadata(), endLostRecording()]);
  const { sessions } = await answerOfPhone(plugin.listSessions());
  for (const session of sessions) {
    if (session.active || sessionsOfPage.has(session.sessionId)) continue;
    const identity = readNativeSessionMetadata(session.sessionId);
    if (!identity && session.lastSeq === 0) await deleteSession(session.sessionId);
    else if (!identity || identity.ownerId === userId) await recover(session, identity);
  }
}
