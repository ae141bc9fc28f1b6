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

/** A Markdown text as it is written, with buttons for what nobody wants to type. */
export function MarkdownArea({ label, value, onChange }: MarkdownAreaProps) {
  const { t } = useTranslation();
  const area = useRef<HTMLDivElement>(null);

  function format(chosen: MarkdownFormat): void {
    const field = area.current!.querySelector('textarea')!;
    // The field counts each line break as one letter, however the text has it.
    const { value: shown, selectionStart: start, selectionEnd: end } = field;
    const { from, written, selection } = formatted(
      shown,
      { start, end },
      chosen,
      t('conference.editor.text'),
    );
    field.focus();
    field.setSelectionRange(from, end);
    // As if it were typed, so that it can be undone in its turn.
    document.execCommand('insertText', false, written);
    field.setSelectionRange(selection.start, selection.end);
  }
  function formatByKey(event: KeyboardEvent): void {
    const { ctrlKey, metaKey, altKey, key } = event;
    if (!(ctrlKey || metaKey) || altKey) return;
    const wanted = { b: 'bold', i: 'italic' }[key.toLowerCase()];
    const chosen = markdownFormats.find((each) => each.key === wanted);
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
            // The selection stays where it is.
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
