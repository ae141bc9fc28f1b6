/** What the service writes down in place of what it cannot hear. */
export const sampleSentences = [
  'This is a sample conversation.',
  'The local service recognises no speech, so nobody said this.',
  'I will send the notes to everybody on Friday.',
  'Who brings the projector?',
  'We begin at nine, and the small room is free all morning.',
  'Then let us meet again next week.',
];

const sentenceMs = 5000;
const pauseMs = 500;

/** As much sample conversation as fits into a recording, taken in turns by two people. */
export const sampleSpeech = (seconds: number) =>
  Array.from({ length: Math.max(1, Math.floor((seconds * 1000) / sentenceMs)) }, (_, index) => {
    const speaker = (index % 2) + 1;
    return {
      text: sampleSentences[index % sampleSentences.length]!,
      startMs: BigInt(index * sentenceMs),
      durationMs: BigInt(sentenceMs - pauseMs),
      detectedLanguage: 'en',
      speaker: { speakerId: `speaker-${speaker}`, displayName: `Speaker ${speaker}` },
    };
  });
