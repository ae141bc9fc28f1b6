import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import type { WrittenSection } from './writtenSection.ts';

/** A section as it was in one revision of its document. */
export interface SectionVersion {
  /** Revision of the document. */
  revision: number;
  /** Undefined if the section was deleted. */
  template?: SummarySection['template_json'];
}

/** Keeps the newest known version of a summary, and passes each new version to the page. */
export function trackSectionVersions({
  document,
  section,
  language,
  onNewer = () => {},
  shownDocument = () => document,
}: WrittenSection) {
  let newest = document;
  const version = (): SectionVersion => ({
    revision: newest.revision,
    template: newest.sections.find(({ id }) => id === section.id)?.template_json,
  });
  function setNewest(next: SummaryDocument): void {
    newest = next;
    onNewer(next);
  }
  function followPage(): void {
    const shown = shownDocument();
    const isSame =
      shown?.document_id === document.document_id && shown.language === document.language;
    // A new name of a speaker doesn't change the revision.
    if (isSame && shown.revision >= newest.revision) newest = shown;
  }
  return {
    revision: () => newest.revision,
    speakerNames() {
      followPage();
      return newest.speaker_names;
    },
    /** Adds a saved section, unless other users have changed the document in between. */
    addSaved(revision: number, saved: SummarySection): void {
      if (revision !== newest.revision + 1) return;
      const sections = newest.sections.map((each) => (each.id === section.id ? saved : each));
      setNewest({ ...newest, revision, sections });
    },
    async load(): Promise<SectionVersion> {
      setNewest(await summaryDocumentsApi.getSummaryDocument(document.document_id, language));
      return version();
    },
    latest(): SectionVersion {
      followPage();
      return version();
    },
  };
}
