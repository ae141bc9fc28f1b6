import { thrownMessage } from '#base/thrownMessage.ts';

export const recordingAudioUnavailable = 'Recording audio is unavailable';

/** What is recorded does not get into what the audience hears. */
export class MicrophoneCaptureError extends Error {
  override name = 'MicrophoneCaptureError';

  constructor(cause: unknown) {
    const reason = thrownMessage(cause);
    super(`Microphone capture failed${reason && `: ${reason}`}`, { cause });
  }
}

/** Nothing that the service offers can be used in this browser. */
export class PushUnsupportedError extends Error {
  override name = 'PushUnsupportedError';

  constructor() {
    super('This browser does not support the available Volcengine push protocols');
  }
}
