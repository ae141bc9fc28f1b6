/**
 * The states that a dictation can report through `onStatusChange` of its button.
 */
export type DictationStatus = 'idle' | 'connecting' | 'recording' | 'processing';
