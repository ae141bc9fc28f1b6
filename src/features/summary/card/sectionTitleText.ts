import type { Translate } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';

/** What a section is called: by its title, or else by its kind. */
export const sectionTitleText = ({ title, kind }: SummarySection, t: Translate): string =>
  title || t(`summary.sectionTitle.${kind}`);
