/*
 * Registers a loader, so that `microphoneAccess.ts` is imported on demand.
 */
import { registerMicrophoneEngine } from './engine.ts';

registerMicrophoneEngine(() => import('#features/recording/capture/microphoneAccess.ts'));
