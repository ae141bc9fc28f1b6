/*
 * Switches one text of a summary between its reading view and a lazily loaded editor. The parent
 * decides through `selected` which text is open, while the edited texts live in the store of the
 * session. Typing writes to that store and then notifies autosave. An edit stays in the store when
 * the editor closes, so the reading view shows it in place of the stored text, along with the
 * reason if it can't be saved.
 */
import { type ReactNode, useRef } from 'react';
import { useStore } from 'zustand';
import { useTranslation } from '#i18n/texts.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { EditDescriptor } from '../card/contexts.ts';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import './edit.css';
import type { EditSelection } from './editingContext.ts';
import type { SummaryTextEditorProps } from './SummaryTextEditor.tsx';
import { refusalOf, textEditKey, withTextEdit } from './textEdits.ts';
import type { TextSession } from './textSession.ts';

interface WithReading {
  /** Shown until the editor has loaded. */
  reading: ReactNode;
}

const TextEditor = lazyPart<SummaryTextEditorProps & WithReading>(
  'summary-text-editor',
  async () => (await import('./SummaryTextEditor.tsx')).SummaryTextEditor,
  ({ reading }) => reading,
);

/**
 * Shows an edited text in place of the original children. The `id` is checked first, because an
 * outline title has both `id` and `plain` and must remain a heading that can be found by its id.
 */
function EditedText({ id, plain, text }: EditDescriptor) {
  if (id) return <h3 id={id}>{text}</h3>;
  return plain ? text : <InlineSummaryText text={text} />;
}

interface RefusalReasonProps extends Pick<EditDescriptor, 'text' | 'limit'> {
  refusal: NonNullable<ReturnType<typeof refusalOf>>;
}

/** Tells the user why an edited text can't be saved. */
function RefusalReason({ refusal, text, limit }: RefusalReasonProps) {
  // The length is counted in code points after trimming, so ' ab👍 ' counts as 3 although its
  // `length` is 6.
  const { t } = useTranslation();
  return (
    <output className="vl-u2-sedit__status" data-state="refused">
      {refusal === 'empty'
        ? t('ui2.sourceEdit.empty')
        : t('common.valueTooLong', { n: [...text.trim()].length, max: limit })}
    </output>
  );
}

interface EditableTextProps {
  descriptor: EditDescriptor;
  session: TextSession;
  /** Set while this text is being edited. `at` is the place where the user clicked. */
  selected?: { at?: CaretTarget };
  /** Undefined while the user can't begin to edit this text. */
  onSelect?: (text: Omit<EditSelection, 'sectionId'>) => void;
  onFinish: () => void;
  children: ReactNode;
}

/** Shows a text of a summary. A click opens an editor in its place. */
export function EditableText({
  descriptor,
  session: { edits, autosave },
  selected,
  onSelect,
  onFinish,
  children,
}: EditableTextProps) {
  const { t } = useTranslation();
  const { path, text: stored, id, plain = false } = descriptor;
  // `StructuredSummaryEditor` compares the selection with the same key, so both sides must derive
  // it with `textEditKey`.
  const key = textEditKey(path);
  const container = useRef<HTMLDivElement>(null);
  useFocusAfterEditing(container, selected && '[data-edit-text]');
  // Selects only this text's edit, so typing in another text of the section doesn't render this
  // one again. Undefined means not edited, whereas an empty string is an edit.
  const edited = useStore(edits, (all) => all[key]?.text);
  // The first cut limits how much Markdown is converted when a text is long, the second shortens
  // the plain result for the label.
  const beginning = markdownPlainText(stored.slice(0, 1000)).slice(0, 40);
  const label = `${t('detail.editSummary')} · ${beginning}`;
  const reading = (
    <EditableRegion
      label={label}
      onEdit={onSelect && ((at) => onSelect({ key, at, isLoading: TextEditor.isMissing }))}
      onIntent={() => void TextEditor.preload()}
    >
      {edited === undefined ? children : <EditedText {...descriptor} text={edited} />}
    </EditableRegion>
  );
  // Checks the edited text against the rules of its descriptor. A stored text that nobody has
  // edited is never refused here.
  const refusal = edited === undefined ? undefined : refusalOf({ ...descriptor, text: edited });
  const reason = refusal && (
    <RefusalReason refusal={refusal} text={edited!} limit={descriptor.limit} />
  );
  if (!selected)
    return (
      <div ref={container} data-refused={refusal}>
        {reading}
        {reason}
      </div>
    );

  // The store is updated first, so that it already holds the new text when autosave is notified.
  // The argument `true` replaces the whole state instead of merging, so a key that `withTextEdit`
  // leaves out really disappears.
  function change(text: string) {
    edits.setState((all) => withTextEdit(all, descriptor, text), true);
    autosave.changed();
  }
  return (
    <div
      ref={container}
      id={id}
      data-heading={plain ? '' : undefined}
      className="vl-summary-edit__text"
    >
      <TextEditor
        text={edited ?? stored}
        heading={plain}
        at={selected.at}
        label={label}
        onChange={change}
        onFinish={onFinish}
        reading={reading}
      />
      {reason}
    </div>
  );
}
