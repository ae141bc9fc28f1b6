/** Text for all transcripts, because this service can't recognise speech. */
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

/** Returns the line for the speech segment with this number. Two speakers take turns. */
export const sampleLine = (number: number) => ({
  text: sampleSentences[number % sampleSentences.length]!,
  detectedLanguage: 'en',
  speaker: sampleSpeakers[number % sampleSpeakers.length]!,
});

/** Returns as many sample lines as fit into a recording of this length. */
export const sampleSpeech = (seconds: number) =>
  Array.from({ length: Math.max(1, Math.floor((seconds * 1000) / sentenceMs)) }, (_, number) => ({
    ...sampleLine(number),
    startMs: BigInt(number * sentenceMs),
    durationMs: BigInt(sentenceMs - pauseMs),
  }));
