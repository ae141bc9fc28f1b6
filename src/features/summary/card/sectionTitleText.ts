import type { Translate } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';

/** Returns the title of a section, or the name of its kind if it has no title. */
export const sectionTitleText = ({ title, kind }: SummarySection, t: Translate): string =>
  title || t(`summary.sectionTitle.${kind}`);
