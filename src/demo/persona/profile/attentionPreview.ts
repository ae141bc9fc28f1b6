import type { ColdStartPersona } from '../coldStart/persona.ts';
import { type AttentionAxis, keywordsOfGoal, presetKeywordsOf } from './attentionData.ts';

const distinct = (texts: readonly string[]): string[] => [...new Set(texts)];

/** Returns sample data for the topics that the visitor has chosen. */
export const previewAttentionAxes = (labels: readonly string[]): AttentionAxis[] =>
  distinct(labels.map((label) => label.trim()))
    .filter(Boolean)
    .map((label) => {
      const words = presetKeywordsOf(label);
      return {
        dimension_id: `preview-${label}`,
        name: label,
        score: 1,
        mention_count: 0,
        terms: (words.length > 0 ? words : [label]).map((term) => ({
          term,
          weight: 1,
          mention_count: 0,
        })),
      };
    });

/** Returns the keywords of a user who has no recordings yet. */
export const coldKeywords = ({ customGoal, profile, goalIds }: ColdStartPersona): string[] =>
  distinct([
    ...(customGoal ? [customGoal] : []),
    ...profile.focus,
    ...goalIds.flatMap(keywordsOfGoal),
    ...profile.hobbies,
  ]);
