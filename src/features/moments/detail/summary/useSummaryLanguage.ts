import { useEffect, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../../momentStore.ts';
import { pickSummaryDocument, summaryLanguageOptions } from './summaryLanguages.ts';

/** Returns the summary of a moment in the selected language, and the languages to choose from. */
export function useSummaryLanguage({ moment, summary_document, summary_documents }: MomentDetail) {
  const loadSummaryTranslations = useMomentStore((store) => store.loadSummaryTranslations);
  const [selected, select] = useState('');
  useEffect(() => {
    if (summary_document) void loadSummaryTranslations(moment.id);
  }, [moment.id, summary_document, loadSummaryTranslations]);

  const options = summaryLanguageOptions(summary_document, summary_documents);
  const languages = options.map(({ language }) => language);
  // Return to the original if a regenerated summary lacks the selected language.
  if (selected && !languages.includes(selected)) select('');
  return {
    selected,
    select,
    /** Languages to choose from. Empty if there is only one language. */
    languages: languages.length > 1 ? languages.filter(Boolean) : [],
    document: pickSummaryDocument(options, selected),
  };
}

export type SummaryLanguage = ReturnType<typeof useSummaryLanguage>;
