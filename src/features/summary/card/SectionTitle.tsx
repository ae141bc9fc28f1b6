import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { sectionTitleText } from './sectionTitleText.ts';

/** Shows the title of a section, with the current names of the people in it. */
export function SectionTitle({ section }: { section: SummarySection }) {
  const { t } = useTranslation();
  return (
    <AnnotatedInlineText
      text={sectionTitleText(section, t)}
      annotation={section.speaker_text?.title}
    />
  );
}
