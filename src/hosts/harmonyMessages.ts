/*
 * Sends requests to a host through a bridge and matches each answer, a window event, to its
 * request by id. A request waits in a shared map until an answer, its timeout or the closing of
 * the page takes it out. The window listeners are added with the first request, removed on
 * `pagehide`, and added again by the next request.
 */
import { isRecord } from '#base/isRecord.ts';

export type HarmonyMethod =
  | 'getPermissions'
  | 'requestMicrophone'
  | 'openSettings'
  | 'setRecordingState';

/** The timeout of each method. The long timeouts leave the user time to answer. */
export const answerLimitsMs: Record<HarmonyMethod, number> = {
  getPermissions: 15_000,
  requestMicrophone: 120_000,
  openSettings: 120_000,
  setRecordingState: 15_000,
};

export interface HarmonyBridge {
  getInfo(): string;
  postMessage(message: string): void;
}

interface PendingRequest {
  resolve(answer: unknown): void;
  reject(failure: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

const pendingRequests = new Map<string, PendingRequest>();
let requestCount = 0;
let stopListening: (() => void) | undefined;

/**
 * Removes the request before handing it over, so only the first of answer, timeout and page close
 * settles it. Later callers get undefined.
 */
function takePendingRequest(id: string): PendingRequest | undefined {
  const request = pendingRequests.get(id);
  clearTimeout(request?.timer);
  pendingRequests.delete(id);
  return request;
}

function settleRequest(event: Event): void {
  const answer: unknown = (event as CustomEvent).detail;
  if (!isRecord(answer) || typeof answer.id !== 'string') return;
  const request = takePendingRequest(answer.id);
  if (answer.ok === true) request?.resolve(answer.data);
  else request?.reject(new Error('Harmony host request failed'));
}

function closeRequests(): void {
  stopListening?.();
  stopListening = undefined;
  for (const id of pendingRequests.keys())
    takePendingRequest(id)?.reject(new Error('Harmony page closed'));
}

function listenForAnswers(): void {
  if (stopListening) return;
  const listening = new AbortController();
  stopListening = () => listening.abort();
  window.addEventListener('vorlane:harmony-response', settleRequest, listening);
  window.addEventListener('pagehide', closeRequests, listening);
}

/** Sends a request to an older HarmonyOS host. The response is a window event with the same id. */
export function postHarmonyRequest(
  bridge: HarmonyBridge,
  method: HarmonyMethod,
  inputs: Record<string, unknown>,
): Promise<unknown> {
  listenForAnswers();
  requestCount += 1;
  const id = `hm-${Date.now()}-${requestCount}`;
  return new Promise((resolve, reject) => {
    const timer = setTimeout(
      () => takePendingRequest(id)?.reject(new Error('Harmony host timed out')),
      answerLimitsMs[method],
    );
    // Stored before the message is posted, so that even an answer that arrives during
    // `postMessage` finds its request.
    pendingRequests.set(id, { resolve, reject, timer });
    try {
      // `id` and `method` come last, so inputs with the same names can't replace them.
      bridge.postMessage(JSON.stringify({ ...inputs, id, method }));
    } catch (failure) {
      takePendingRequest(id);
      reject(failure);
    }
  });
}
