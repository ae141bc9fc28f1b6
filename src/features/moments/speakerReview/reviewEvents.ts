/**
 * Fires a "ready" event for every review that the service pushes. The `detail` of the event is the
 * `SpeakerReviewPrompt`.
 */
export const speakerReviewEvents = new EventTarget();
