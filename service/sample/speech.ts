/** What the service writes down in place of what it cannot hear. */
const sampleSentences = [
  'This is a sample conversation.',
  'The local service recognises no speech, so nobody said this.',
  'I will send the notes to everybody on Friday.',
  'Who brings the projector?',
  'We begin at nine, and the small room is free all morning.',
  'Then let us meet again next week.',
];

const sentenceMs = 5000;
const pauseMs = 500;

export const sampleSpeakers = [1, 2].map((number) => ({
  speakerId: `speaker-${number}`,
  displayName: `Speaker ${number}`,
}));

/** What was said in the stretch of speech of this number; two people take turns. */
export const sampleLine = (number: number) => ({
  text: sampleSentences[number % sampleSentences.length]!,
  detectedLanguage: 'en',
  speaker: sampleSpeakers[number % sampleSpeakers.length]!,
});

/** As much sample conversation as fits into a recording. */
export const sampleSpeech = (seconds: number) =>
  Array.from({ length: Math.max(1, Math.floor((seconds * 1000) / sentenceMs)) }, (_, number) => ({
    ...sampleLine(number),
    startMs: BigInt(number * sentenceMs),
    durationMs: BigInt(sentenceMs - pauseMs),
  }));
