/*
 * Registers a loader that imports the capture module only when called.
 */
import { registerMicrophoneEngine } from '#shell/hosts/microphone/engine.ts';

registerMicrophoneEngine(() => import('#recording/capture/microphoneAccess.ts'));
