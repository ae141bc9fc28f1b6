import { thrownMessage } from '#base/thrownMessage.ts';

export const recordingAudioUnavailable = 'Recording audio is unavailable';

/** Thrown if the recorded sound can't be sent to the audience. */
export class MicrophoneCaptureError extends Error {
  override name = 'MicrophoneCaptureError';

  constructor(cause: unknown) {
    const reason = thrownMessage(cause);
    super(`Microphone capture failed${reason && `: ${reason}`}`, { cause });
  }
}

/** Thrown if this browser supports none of the transports that the service offers. */
export class PushUnsupportedError extends Error {
  override name = 'PushUnsupportedError';

  constructor() {
    super('This browser does not support the available Volcengine push protocols');
  }
}
