import type { WordOf } from '#schema/readers/enumWords.ts';
import type { ProfileAttentionTopic } from '#schema/vorlane/profile/v1/attention_pb.ts';
import type { ProfileOnboardingGoalPreset } from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import type { Animal, Bent, Leaning } from '../personaCode.ts';

/** Texts for the user's profile, in one language. */
export interface ProfileTexts {
  tendency: { title: string; description: string };
  /** The poles describe the left and right end of the answer scale. */
  questions: { prompt: string; poles: [left: string, right: string] }[];
  goals: { title: string; description: string };
  goalOptions: Record<WordOf<typeof ProfileOnboardingGoalPreset>, string>;
  /** Receives a list of goals, each beginning in lower case. */
  startingPoint: (goals: string) => string;
  persona: {
    title: (animal: string, bent: string) => string;
    animals: Record<Animal, string>;
    bents: Record<Bent, string>;
    /** Parts of the sentence that describes the persona. They are joined without blanks. */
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
  /** Compares today with a remembered day by the number of conversations since then. */
  sinceThen: (conversations: number) => string;
  /** Words that show that a text is about a topic, separated by blanks. */
  keywords: Record<WordOf<typeof ProfileAttentionTopic>, string>;
}
