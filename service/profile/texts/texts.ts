import type { WordOf } from '#schema/readers/enumWords.ts';
import type { ProfileAttentionTopic } from '#schema/vorlane/profile/v1/attention_pb.ts';
import type { ProfileOnboardingGoalPreset } from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import type { Animal, Bent, Leaning } from '../personaCode.ts';

/** What the service says about a user, in one language. */
export interface ProfileTexts {
  tendency: { title: string; description: string };
  /** The two poles stand for the two leanings of each letter. */
  questions: { prompt: string; poles: [left: string, right: string] }[];
  goals: { title: string; description: string };
  goalOptions: Record<WordOf<typeof ProfileOnboardingGoalPreset>, string>;
  /** The goals as the options name them, in small letters. */
  startingPoint: (goals: string) => string;
  persona: {
    title: (animal: string, bent: string) => string;
    animals: Record<Animal, string>;
    bents: Record<Bent, string>;
    /** Each begins the sentence or goes on with it. */
    clauses: Record<'E' | 'I' | 'T' | 'F' | 'J' | 'P', string>;
    tags: Record<Exclude<Leaning, 'E' | 'I'>, string>;
  };
  facts: { work: string; interests: string; said: string; occupation: string; industry: string };
  insights: {
    topic: string;
    rhythm: string;
    recurring: (word: string, conversations: number) => string;
    moreRecorded: string;
    lessRecorded: string;
  };
  /** How today compares with the day that is looked back on. */
  sinceThen: (conversations: number) => string;
  /** Words by which a topic is known, separated by blanks. */
  keywords: Record<WordOf<typeof ProfileAttentionTopic>, string>;
}
