import { type ReactNode, useCallback, useMemo } from 'react';
import {
  type RenderSection,
  SectionEditOpenerContext,
  SectionRenderContext,
} from '../card/contexts.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { EditableSection } from './EditableSection.tsx';
import { editableSummarySections, isEditableInPlace } from './editableSummarySections.ts';
import { SummaryEditingContext } from './editingContext.ts';
import { SectionForm } from './form/SectionForm.tsx';
import type { WrittenSection } from './writtenSection.ts';
import { useOpenEditors } from './useOpenEditors.ts';

/** `save` replaces the request to the service, for example for a summary that exists only on this page. */
interface SummarySectionEditHostProps extends Pick<WrittenSection, 'save' | 'onNewer'> {
  editable: boolean;
  /** Whether the page is in editing mode. */
  open: boolean;
  document?: SummaryDocument;
  /** The section whose form opens when the page itself starts the editing mode. */
  section?: SummarySection;
  /** Language of a translation. Empty for the original document. */
  language?: string;
  onOpen: () => void;
  /** Called when the last editor has closed. `saved` is set if one of the editors has saved something. */
  onClose: (saved: boolean) => void;
  children: ReactNode;
}

/** Makes the summary card in `children` editable: single texts in place, and whole sections in a form. */
export function SummarySectionEditHost({
  editable,
  open,
  document,
  section,
  language = '',
  save,
  onNewer,
  onOpen,
  onClose,
  children,
}: SummarySectionEditHostProps) {
  const { texts, formSectionId, actions } = useOpenEditors({
    document,
    open,
    onNewer,
    onOpen,
    onClose,
  });
  const edited = editable ? document : undefined;
  // In editing mode, the user edits either texts in place or one section in a form.
  const isFormOpen = open && texts.length === 0;
  const formSection = useMemo(() => {
    if (!isFormOpen) return undefined;
    const sections = editableSummarySections(edited);
    // Without an id, the page itself has started the editing mode.
    if (formSectionId === undefined) return section ?? sections[0];
    return sections.find(({ id }) => id === formSectionId);
  }, [isFormOpen, edited, formSectionId, section]);

  const editing = useMemo(
    () => edited && { document: edited, language, save, texts, ...actions },
    [edited, language, save, texts, actions],
  );
  const renderSection = useCallback<RenderSection>(
    (current, renderDefault) => {
      // A section without `template_json` can only be read.
      if (!edited || !current.template_json) return undefined;
      if (!formSection) {
        if (!isEditableInPlace(current)) return undefined;
        return <EditableSection section={current} renderDefault={renderDefault} />;
      }
      // While a form is open, the other sections can only be read.
      if (current.id !== formSection.id) return undefined;
      return (
        <SectionForm
          key={[edited.document_id, language, current.id].join('\n')}
          document={edited}
          section={current}
          language={language}
          readView={renderDefault()}
          onClose={(saved) => actions.close(current.id, saved)}
          save={save}
          onNewer={actions.onNewer}
          shownDocument={actions.shownDocument}
        />
      );
    },
    [edited, language, formSection, save, actions],
  );
  return (
    <SummaryEditingContext value={editing ?? null}>
      <SectionEditOpenerContext value={edited && !formSection ? actions.openForm : null}>
        <SectionRenderContext value={renderSection}>{children}</SectionRenderContext>
      </SectionEditOpenerContext>
    </SummaryEditingContext>
  );
}
