/** Announces every review that the service pushes: a "ready" event with the `SpeakerReviewPrompt` as its detail. */
export const speakerReviewEvents = new EventTarget();
