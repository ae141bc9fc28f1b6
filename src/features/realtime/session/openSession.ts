import { newTraceId } from '#base/traceId.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import type { OpenedRecording } from '#features/continuity/opening/beginRecording.ts';
import {
  ConferenceRecordingContinuityError,
  PersonalRecordingContinuityError,
} from '#features/continuity/opening/failures.ts';
import { openConferenceRecordingContinuity } from '#features/continuity/opening/openConference.ts';
import { openPersonalRecordingContinuity } from '#features/continuity/opening/openPersonal.ts';
import { AudioContextStartError } from '#features/microphone/audio/context.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import {
  showLiveContent,
  showManagedRecording,
  showSession,
} from '#features/recorderState/changes.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { emptyLiveSummary } from '#models/liveSummary/model.ts';
import { interruptLiveSummary } from '#models/liveSummary/transports.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { errorCode, isNotFoundError } from '#transport/failures/errors.ts';
import { createRealtimeAudioGraph } from '../audio/graph.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { channel, channelGuard } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';
import { reportRealtimeChannel } from '../channel/report.ts';
import { resetRealtimeSession } from '../channel/reset.ts';
import { newSessionId } from '../channel/restart.ts';
import { spareTraceId } from '../channel/spareSocket.ts';
import { degradeRealtimeTranscription } from '../channel/transcriptionLoss.ts';
import type { LoadedConferenceCheckpoint } from '../checkpoints/conferenceCheckpoint.ts';
import { saveChannelCheckpoint } from '../checkpoints/saveChannelCheckpoint.ts';
import { changeContent } from '../events/runningContent.ts';
import { applyKnownSpeakerMap } from '../events/speakers.ts';

export interface RealtimeSessionPlan {
  /** The sound to transcribe. */
  stream: MediaStream;
  /** Throws if the start was cancelled. */
  assertGoesOn(): void;
  /** The source of the sound, for error reports. */
  source?: RecordingSource;
  /** Set if the start must fail without live transcription, because nothing else is recorded. */
  isNeeded?: boolean;
  identity: RecordingIdentity;
  /** Undefined if nobody is signed in. */
  ownerId?: number;
  conferenceTarget?: ConferenceRecordingTarget;
  /** The data that an earlier page has stored about the same conference recording. */
  checkpoint?: LoadedConferenceCheckpoint;
  /** Whether to begin a new recording even if an earlier one could be continued. */
  startNew?: boolean;
  /** The earlier recording that the user has chosen to continue. */
  continuedId?: string;
  /** Whether this device still stores sound of an earlier recording that wasn't uploaded. */
  hasLocalMedia(ownerId: number, recordingId: string): Promise<boolean>;
  /**
   * Whether only the user can read an earlier recording. Other recordings are continued only if the user has chosen
   * them.
   */
  isPrivate(ownerId: number, recording: KeptRecording): Promise<boolean>;
  onStage?: (stage: string) => void;
}

async function hasAvailableMoment(momentId: number): Promise<boolean> {
  try {
    await momentsApi.getMoment(momentId);
    return true;
  } catch (failure) {
    if (isNotFoundError(failure)) return false;
    throw failure;
  }
}

/**
 * Returns the managed recording for a start, or undefined if there is none, for example because nobody is signed in.
 */
async function chooseManaged(
  plan: RealtimeSessionPlan,
  sampleRate: number,
): Promise<OpenedRecording | undefined> {
  const { ownerId, conferenceTarget: target, checkpoint, startNew, continuedId } = plan;
  if (ownerId === undefined) return undefined;
  if (target)
    return openConferenceRecordingContinuity({ ownerId, sampleRate, target, recovery: checkpoint });
  return openPersonalRecordingContinuity(ownerId, sampleRate, {
    startNew,
    continuedId,
    hasLocalMedia: (id) => plan.hasLocalMedia(ownerId, id),
    hasAvailableMoment,
    isPrivate: (recording) => plan.isPrivate(ownerId, recording),
  });
}

export interface OpenedRealtimeSession {
  /** Whether an earlier recording is continued. */
  isRestored: boolean;
  /** The data of the moment, taken from the earlier recording if one is continued. */
  identity: RecordingIdentity;
}

/**
 * Resets the channel for a new session. If a checkpoint is too old to continue its session, its moment, transcript and
 * summary are still used.
 */
function beginSession({
  identity,
  ownerId,
  conferenceTarget: target,
  checkpoint,
}: RealtimeSessionPlan): void {
  resetRealtimeSession();
  const resumed = checkpoint?.resumeSameSession ? checkpoint : undefined;
  channel.capturePhase = 'capturing';
  channel.session = {
    id: resumed?.sessionId ?? newSessionId(),
    traceId: checkpoint?.traceId || (spareTraceId() ?? newTraceId()),
    runId: resumed?.runId ?? '',
    momentId: checkpoint?.momentId,
    identity,
    ownerId,
    conference: ownerId !== undefined && target ? { ownerId, target } : undefined,
    serverSequence: BigInt(resumed?.responseSequence ?? 0),
    audioSequence: BigInt(resumed?.audioSequence ?? 0),
  };
  channel.counters.isEstablished = resumed !== undefined;
  channel.counters.isAudioIncomplete = checkpoint !== undefined;
  const earlierSummary = checkpoint && interruptLiveSummary(checkpoint.liveSummary);
  showSession(checkpoint?.momentId);
  showLiveContent({
    segments: checkpoint?.segments ?? [],
    partial: resumed?.partialSegment,
    summary: resumed?.liveSummary ?? earlierSummary ?? emptyLiveSummary,
  });
  applyKnownSpeakerMap();
}

/** Returns the data from which the service creates the moment. The first START of the recording contains it. */
function identityOf(start: RealtimeTranscribeClientMessage): RecordingIdentity | undefined {
  const occurredAt = timestampToIso(start.managedMomentOccurredAt);
  const { title, managedMomentTimeZone: timeZone, managedMomentIdempotencyKey } = start;
  if (!occurredAt || !managedMomentIdempotencyKey) return undefined;
  return { title, occurredAt, timeZone, idempotencyKey: managedMomentIdempotencyKey };
}

/** Returns the data of the moment. Throws if this page can't record into the managed recording. */
function checkedIdentity(
  { managed, isRestored }: OpenedRecording,
  newIdentity: RecordingIdentity,
  sampleRate: number,
): RecordingIdentity {
  const refuse = (code: 'metadata_unavailable' | 'audio_format_changed') =>
    channel.session.conference
      ? new ConferenceRecordingContinuityError(code)
      : new PersonalRecordingContinuityError(code);
  const { start } = managed.kept;
  const identity = start ? identityOf(start) : newIdentity;
  if (!identity || (isRestored && !start)) throw refuse('metadata_unavailable');
  if (managed.segment.sampleRate !== sampleRate) throw refuse('audio_format_changed');
  return identity;
}

/** Lets the session of the channel record into a managed recording. */
export function assignManaged(
  { managed, isRestored }: OpenedRecording,
  identity: RecordingIdentity,
  checkpoint?: LoadedConferenceCheckpoint,
): void {
  const { session, counters } = channel;
  channel.managed = managed;
  const isCurrent = channelGuard();
  managed.sound.onAudioPersisted = () => {
    if (!isCurrent()) return;
    channel.persistedBatches += 1;
    wakeAudioPacer();
  };
  Object.assign(session, { id: managed.id, identity, serverSequence: 0n });
  session.audioSequence = managed.kept.transportSequence;
  Object.assign(counters, { audioOffsetMs: 0, isEstablished: isRestored });
  if (isRestored) {
    session.momentId = managed.kept.momentId ?? session.momentId;
    session.runId = managed.kept.runId || checkpoint?.runId || '';
    if (checkpoint) changeContent((live) => ({ ...live, summary: checkpoint.liveSummary }));
  }
  showManagedRecording(session.momentId, session.runId || undefined);
}

async function open(plan: RealtimeSessionPlan): Promise<OpenedRealtimeSession> {
  const { stream, onStage } = plan;
  beginSession(plan);
  const context = await createRealtimeAudioGraph(stream, onStage);
  const assertCurrent = () => {
    plan.assertGoesOn();
    if (channel.audio.context !== context)
      throw new DOMException('Recording preparation superseded', 'AbortError');
  };
  assertCurrent();
  onStage?.('recording_protocol');
  const sampleRate = Math.round(context.sampleRate);
  const opened = await chooseManaged(plan, sampleRate);
  try {
    assertCurrent();
    const identity = opened ? checkedIdentity(opened, plan.identity, sampleRate) : plan.identity;
    if (opened) assignManaged(opened, identity, plan.checkpoint);
    saveChannelCheckpoint(true);
    return { isRestored: opened?.isRestored ?? false, identity };
  } catch (failure) {
    opened?.managed.dispose();
    throw failure;
  }
}

/**
 * Prepares live transcription before any sound is captured. Returns undefined if this has failed, but the recording can
 * do without it.
 */
export async function openRealtimeSession(
  plan: RealtimeSessionPlan,
): Promise<OpenedRealtimeSession | undefined> {
  try {
    return await open(plan);
  } catch (failure) {
    plan.assertGoesOn();
    reportRealtimeChannel('prepare_failed', {
      source: plan.source,
      audio_context_state: channel.audio.context?.state,
      cause_name: (failure as Error).name,
      cause_code: errorCode(failure),
    });
    const isNeeded =
      plan.isNeeded ||
      failure instanceof PersonalRecordingContinuityError ||
      failure instanceof AudioContextStartError;
    if (isNeeded) throw failure;
    markAudioIncomplete();
    degradeRealtimeTranscription();
    return undefined;
  }
}
