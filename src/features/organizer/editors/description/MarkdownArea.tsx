import { type KeyboardEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { formatted, type MarkdownFormat, markdownFormats } from './markdownFormats.ts';

interface MarkdownAreaProps {
  label: string;
  value: string;
  onChange: (markdown: string) => void;
}

/** Edits the source of a Markdown text, with buttons for formatting. */
export function MarkdownArea({ label, value, onChange }: MarkdownAreaProps) {
  const { t } = useTranslation();
  const area = useRef<HTMLDivElement>(null);

  function format(chosen: MarkdownFormat): void {
    const field = area.current!.querySelector('textarea')!;
    // The selection counts each line break as one character, but `value` may contain `\r\n`. So use the text of the
    // field.
    const { value: shown, selectionStart: start, selectionEnd: end } = field;
    const { from, written, selection } = formatted(
      shown,
      { start, end },
      chosen,
      t('conference.editor.text'),
    );
    field.focus();
    field.setSelectionRange(from, end);
    // Unlike a change of `value`, this command can be undone by the user.
    document.execCommand('insertText', false, written);
    field.setSelectionRange(selection.start, selection.end);
  }
  function formatByKey(event: KeyboardEvent): void {
    const { ctrlKey, metaKey, altKey, key } = event;
    if (!(ctrlKey || metaKey) || altKey) return;
    const formatKey = { b: 'bold', i: 'italic' }[key.toLowerCase()];
    const chosen = markdownFormats.find((each) => each.key === formatKey);
    if (!chosen) return;
    event.preventDefault();
    format(chosen);
  }
  return (
    <div ref={area} className="grid gap-2">
      <div
        role="toolbar"
        aria-label={t('conference.editor.formatting')}
        className="flex flex-wrap gap-0.5"
      >
        {markdownFormats.map((each) => (
          <Button
            key={each.key}
            variant="ghost"
            size="icon-sm"
            tooltip
            aria-label={t(`conference.editor.${each.key}`)}
            // Keeps the focus and the selection in the text field.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => format(each)}
          >
            <each.icon size={15} />
          </Button>
        ))}
      </div>
      <TextArea
        rows={16}
        spellCheck={false}
        className="resize-y font-mono"
        aria-label={label}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={formatByKey}
      />
    </div>
  );
}
