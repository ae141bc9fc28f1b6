import { type ReactNode, useCallback, useMemo } from 'react';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import {
  type RenderSection,
  SectionEditOpenerContext,
  SectionRenderContext,
} from '../card/contexts.ts';
import { EditableSection } from './EditableSection.tsx';
import { editableSummarySections, isEditableInPlace } from './editableSummarySections.ts';
import { SummaryEditingContext } from './editingContext.ts';
import { SectionForm } from './form/SectionForm.tsx';
import { useOpenEditors } from './useOpenEditors.ts';
import type { WrittenSection } from './writtenSection.ts';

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
  const { texts, forms, actions } = useOpenEditors({ document, open, onNewer, onOpen, onClose });
  const edited = editable ? document : undefined;
  const shownForms = useMemo(() => {
    if (!open || texts.length > 0 || forms.length > 0) return forms;
    // Without an open editor, the page itself has started the editing mode.
    const first = section ?? editableSummarySections(edited)[0];
    return first ? [{ sectionId: first.id }] : forms;
  }, [open, texts, forms, section, edited]);
  /** While the user writes in a form, the other sections can only be read. */
  const isLocked = shownForms.some(({ isFinished }) => !isFinished);

  const editing = useMemo(
    () => edited && { document: edited, language, save, texts, ...actions },
    [edited, language, save, texts, actions],
  );
  const renderSection = useCallback<RenderSection>(
    (current, renderDefault) => {
      // A section without `template_json` can only be read.
      if (!edited || !current.template_json) return undefined;
      const form = shownForms.find(({ sectionId }) => sectionId === current.id);
      const shown = form?.entered ?? current;
      const isWriting = form && !form.isFinished;
      // The form and the section each keep their place. Otherwise, React would mount the section again when its form has
      // been saved, and a text that the user has opened meanwhile would lose the focus.
      return (
        <>
          {form && (
            <SectionForm
              key={[edited.document_id, language, current.id].join('\n')}
              document={edited}
              section={current}
              language={language}
              readView={isWriting && renderDefault()}
              onSaving={(entered) => actions.finishForm(current.id, entered)}
              onClose={(saved) => actions.closeForm(current.id, saved)}
              save={save}
              onNewer={actions.onNewer}
              shownDocument={actions.shownDocument}
            />
          )}
          {!isWriting &&
            (isLocked || !isEditableInPlace(shown) ? (
              renderDefault(shown)
            ) : (
              <EditableSection section={shown} renderDefault={renderDefault} />
            ))}
        </>
      );
    },
    [edited, language, shownForms, isLocked, save, actions],
  );
  return (
    <SummaryEditingContext value={editing ?? null}>
      <SectionEditOpenerContext value={edited && !isLocked ? actions.openForm : null}>
        <SectionRenderContext value={renderSection}>{children}</SectionRenderContext>
      </SectionEditOpenerContext>
    </SummaryEditingContext>
  );
}
