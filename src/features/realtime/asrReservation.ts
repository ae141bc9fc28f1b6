/*
 * Reserves a speech model ahead of the next recording and remembers the result for each
 * transcription mode. `prepareAsrModel` sends or shares a request, `awaitAsrModelReservation`
 * gives it a short time to finish when a recording starts, and `logAsrModelChoice` then takes the
 * reservation out of the shared `modes`. It must come after the wait, or the log would miss a
 * model that was about to arrive. A reset of the session discards all of this state.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';
import { realtimeTranscriptionOptions } from '#features/recorderState/transcriptionMode.ts';
import { errorStatus } from '#transport/failures/errors.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import {
  logContinuedModel,
  logExpectedModel,
  logFailedReservation,
  logReservation,
  logSlowReservation,
  logUnknownModel,
} from './asrLog.ts';
import type { AsrModelReservation, AsrModelTrigger } from './asrModel.ts';

/**
 * Limits only the wait. The request itself goes on until `requestLimitMs`, and a late answer is
 * still stored.
 */
const waitAtStartMs = 1500;
const requestLimitMs = 10_000;
/**
 * A reservation that is newer than this is used again, because the page becomes visible more often than a model is
 * needed.
 */
const reuseWindowMs = 10_000;
/**
 * A reservation with 5000 ms or less left counts as expired, so one that is about to lapse isn't
 * announced for a recording.
 */
const expiryMarginMs = 5000;
const unsupportedPauseMs = 5 * 60_000;

interface ModeState {
  /** When the last request was sent, in milliseconds since the epoch. */
  requestedAt: number;
  /** The running request. */
  request?: { accountId: string; answer: Promise<AsrModelReservation | undefined> };
  /**
   * May be expired or belong to another account, so check it with `isAsrReservationValid` before
   * use.
   */
  reservation?: AsrModelReservation;
}

/**
 * With `-Infinity`, the first request of a mode never falls into the reuse window.
 */
const newModes = (): Record<TranscriptionModeChoice, ModeState> => ({
  diarized: { requestedAt: -Infinity },
  multilingual: { requestedAt: -Infinity },
});

let modes = newModes();
/** Set after the service has refused a request because it doesn't support reservations. */
let blockedUntil = 0;
// Replaces the state objects instead of emptying them. A request from the old session still holds
// its old object, so its cleanup can't touch the new session's request.
onSessionReset(() => {
  modes = newModes();
  blockedUntil = 0;
});

export const isAsrReservationValid = (
  reservation: AsrModelReservation | undefined,
  accountId: string | undefined,
  now: number,
): boolean =>
  reservation !== undefined &&
  reservation.accountId === accountId &&
  (reservation.expiresAt === undefined || reservation.expiresAt - now > expiryMarginMs);

/** Asks the service to prepare a model for the next recording. Never throws. */
export async function prepareAsrModel(
  mode: TranscriptionModeChoice,
  trigger: AsrModelTrigger = 'page',
): Promise<AsrModelReservation | undefined> {
  const accountId = getSignedInUserId();
  if (!accountId) return undefined;
  const state = modes[mode];
  // Comes before the check of the trigger, so even a change of the mode or a start shares a
  // running request. A request of another account isn't shared.
  if (state.request?.accountId === accountId) return state.request.answer;
  const now = Date.now();
  if (now < blockedUntil) return undefined;
  const mayReuse = trigger === 'page' || trigger === 'visible';
  // The window counts from the sending, whatever the outcome. If a request fails after 1 second, a
  // page that becomes visible after 6 seconds gets undefined, and one after 10 seconds sends a new
  // request.
  if (mayReuse && now - state.requestedAt < reuseWindowMs)
    return isAsrReservationValid(state.reservation, accountId, now) ? state.reservation : undefined;

  state.requestedAt = now;
  const answer = requestAsrModelReservation(mode, accountId, trigger);
  const request = { accountId, answer };
  state.request = request;
  // Needs no rejection handler, because the request function turns failures into undefined. The
  // comparison keeps an older request from clearing a newer one that has taken its place.
  void answer.then(() => {
    if (state.request === request) state.request = undefined;
  });
  return answer;
}

async function requestAsrModelReservation(
  mode: TranscriptionModeChoice,
  accountId: string,
  trigger: AsrModelTrigger,
): Promise<AsrModelReservation | undefined> {
  const isSameSession = sessionGuard();
  try {
    const { modelName, displayName, defaultModel, expiresAt } =
      await managedRecordingApi.prepareRealtimeRecordingAsrModel(
        { transcriptionMode: realtimeTranscriptionOptions(mode) },
        AbortSignal.timeout(requestLimitMs),
      );
    // The user may have signed out or changed during the request, and this answer must not become
    // the reservation of someone else.
    if (!isSameSession() || getSignedInUserId() !== accountId) return undefined;
    const reservation: AsrModelReservation = {
      mode,
      accountId,
      modelName,
      displayName,
      defaultModel,
      expiresAt: expiresAt && timestampMs(expiresAt),
    };
    modes[mode].reservation = reservation;
    logReservation(reservation, trigger);
    return reservation;
  } catch (failure) {
    // A failure from an earlier session must not block requests in the current one.
    if (!isSameSession()) return undefined;
    // A failure without a status, such as a timeout, becomes 0 here and doesn't start the pause.
    const isUnsupported = [404, 501].includes(errorStatus(failure) ?? 0);
    if (isUnsupported) blockedUntil = Date.now() + unsupportedPauseMs;
    logFailedReservation(failure, mode, trigger, isUnsupported);
    return undefined;
  }
}

/** Waits briefly until a model is reserved for a recording that is starting. Never throws. */
export async function awaitAsrModelReservation(mode: TranscriptionModeChoice): Promise<void> {
  const accountId = getSignedInUserId();
  const { request, reservation } = modes[mode];
  const isPending = request?.accountId === accountId;
  const isReserved = isAsrReservationValid(reservation, accountId, Date.now());
  // A running request is awaited even if an older reservation is still valid, because its answer
  // will replace that one.
  if (!accountId || (isReserved && !isPending)) return;
  // Maps each answer to true, even an undefined one, so that a failed reservation isn't logged as
  // a slow one.
  const answer = prepareAsrModel(mode, 'start').then(() => true);
  const isAnswered = await withSoftTimeout(answer, waitAtStartMs);
  if (!isAnswered) logSlowReservation(mode, waitAtStartMs / 1000);
}

/** Logs which model a recording will use. A new recording uses up its reservation. */
export function logAsrModelChoice(mode: TranscriptionModeChoice, continuing: boolean): void {
  if (continuing) return logContinuedModel(mode);
  const accountId = getSignedInUserId();
  const { request, reservation } = modes[mode];
  // Clears the reservation whether or not it is still valid, so no later recording can be logged
  // with it.
  modes[mode].reservation = undefined;
  if (reservation && isAsrReservationValid(reservation, accountId, Date.now()))
    return logExpectedModel(reservation);
  // The expiry time is passed on only if the reservation belonged to the current account.
  const expiredAt = reservation?.accountId === accountId ? reservation?.expiresAt : undefined;
  logUnknownModel(mode, request !== undefined, expiredAt);
}
