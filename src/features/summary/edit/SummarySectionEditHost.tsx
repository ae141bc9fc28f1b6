import { type ReactNode, useCallback, useMemo } from 'react';
import {
  type RenderSection,
  SectionEditOpenerContext,
  SectionRenderContext,
} from '../card/contexts.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { EditableSection } from './EditableSection.tsx';
import { editableSummarySections, isEditableInPlace } from './editableSummarySections.ts';
import { SummaryEditingContext } from './editingContext.ts';
import { SectionForm } from './form/SectionForm.tsx';
import type { WrittenSection } from './templateSaver.ts';
import { useEditSwitching } from './useEditSwitching.ts';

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
  /** Called when editing has ended. If something was saved, the page loads the document again. */
  onClose: (saved: boolean) => unknown;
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
  const { selection, formSectionId, revision, actions } = useEditSwitching({
    document,
    open,
    onOpen,
    onClose,
  });
  const latest = useLatest(document);
  const shownDocument = useCallback(() => latest.current, [latest]);
  const edited = editable ? document : undefined;
  const isFormOpen = open && !selection;
  const formSection = useMemo(() => {
    if (!isFormOpen) return undefined;
    const sections = editableSummarySections(edited);
    if (formSectionId === undefined) return section ?? sections[0];
    return sections.find(({ id }) => id === formSectionId);
  }, [isFormOpen, edited, formSectionId, section]);

  const editing = useMemo(
    () =>
      edited && {
        document: edited,
        language,
        revision,
        save,
        onNewer,
        shownDocument,
        selection,
        ...actions,
      },
    [edited, language, revision, save, onNewer, shownDocument, selection, actions],
  );
  const renderSection = useCallback<RenderSection>(
    (current, renderDefault) => {
      if (!edited || !current.template_json) return undefined;
      if (!formSection)
        return isEditableInPlace(current) ? (
          <EditableSection section={current} renderDefault={renderDefault} />
        ) : undefined;
      if (current.id !== formSection.id) return undefined;
      return (
        <SectionForm
          key={[edited.document_id, language, current.id].join('\n')}
          document={edited}
          section={current}
          language={language}
          readView={renderDefault()}
          onClose={actions.close}
          save={save}
          onNewer={onNewer}
          shownDocument={shownDocument}
        />
      );
    },
    [edited, language, formSection, save, onNewer, shownDocument, actions],
  );
  return (
    <SummaryEditingContext value={editing ?? null}>
      <SectionEditOpenerContext value={edited && !formSection ? actions.openForm : null}>
        <SectionRenderContext value={renderSection}>{children}</SectionRenderContext>
      </SectionEditOpenerContext>
    </SummaryEditingContext>
  );
}
