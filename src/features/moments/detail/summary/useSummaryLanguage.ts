import { useEffect, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../../momentStore.ts';
import { pickSummaryDocument, summaryLanguageOptions } from './summaryLanguages.ts';

/** The summary of a moment in the language that the user chose. */
export function useSummaryLanguage({ moment, summary_document, summary_documents }: MomentDetail) {
  const loadSummaryTranslations = useMomentStore((store) => store.loadSummaryTranslations);
  const [selected, select] = useState('');
  useEffect(() => {
    if (summary_document) void loadSummaryTranslations(moment.id);
  }, [moment.id, summary_document, loadSummaryTranslations]);

  const options = summaryLanguageOptions(summary_document, summary_documents);
  const languages = options.map(({ language }) => language);
  // A new run may come without the language that was chosen.
  if (selected && !languages.includes(selected)) select('');
  return {
    selected,
    select,
    /** That can be chosen from. */
    languages: languages.length > 1 ? languages.filter(Boolean) : [],
    document: pickSummaryDocument(options, selected),
  };
}

export type SummaryLanguage = ReturnType<typeof useSummaryLanguage>;
