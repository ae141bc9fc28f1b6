/*
 * Holds the translation keys for the feedback dialog in two sets of the same shape. The dialog
 * picks a set by its `personal` property, then a label and a placeholder by category. The keys
 * become text only when the dialog passes them to `t`.
 */
import type { TextKey } from '#i18n/keys.ts';
import type { FeedbackCategory } from './records.ts';

/** The categories in the order of their buttons. */
export const feedbackCategories: readonly FeedbackCategory[] = [
  'BUG',
  'EXPERIENCE',
  'FEATURE',
  'OTHER',
];

interface FeedbackWording {
  title: TextKey;
  /**
   * A `Record` needs an entry for each category, so a new category doesn't compile until both sets
   * have words for it. Its button appears only once it is also in `feedbackCategories`.
   */
  categories: Record<FeedbackCategory, TextKey>;
  contentPlaceholders: Record<FeedbackCategory, TextKey>;
  contactPlaceholder: TextKey;
  submitted: TextKey;
}

/**
 * The default set, also used on the public feedback page.
 */
const general: FeedbackWording = {
  title: 'feedback.title',
  categories: {
    BUG: 'feedback.categoryBug',
    EXPERIENCE: 'feedback.categoryExperience',
    FEATURE: 'feedback.categoryFeature',
    OTHER: 'feedback.categoryOther',
  },
  contentPlaceholders: {
    BUG: 'feedback.contentPlaceholderBug',
    EXPERIENCE: 'feedback.contentPlaceholderExperience',
    FEATURE: 'feedback.contentPlaceholderFeature',
    OTHER: 'feedback.contentPlaceholder',
  },
  contactPlaceholder: 'feedback.contactPlaceholder',
  submitted: 'feedback.submitted',
};

/** Texts for feedback about the user's own use of the application. */
const personal: FeedbackWording = {
  title: 'feedback.personalTitle',
  categories: {
    BUG: 'feedback.personalCategoryBug',
    EXPERIENCE: 'feedback.personalCategoryExperience',
    FEATURE: 'feedback.personalCategoryFeature',
    OTHER: 'feedback.categoryOther',
  },
  contentPlaceholders: {
    BUG: 'feedback.personalContentPlaceholder',
    EXPERIENCE: 'feedback.personalContentPlaceholder',
    FEATURE: 'feedback.personalContentPlaceholder',
    OTHER: 'feedback.personalContentPlaceholder',
  },
  contactPlaceholder: 'feedback.personalContactPlaceholder',
  submitted: 'feedback.personalSubmitted',
};

/**
 * The dialog looks the sets up by these property names.
 */
export const feedbackWording = { general, personal };
