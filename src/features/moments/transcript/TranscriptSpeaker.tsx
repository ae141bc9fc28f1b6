import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { NameForm } from '#ui/form/NameForm.tsx';
import type { TranscriptSpeakerLabel } from './speakerLabels.ts';

interface TranscriptSpeakerProps {
  label: TranscriptSpeakerLabel;
  speakerId?: string;
  /** Resolves to whether the name was saved. Undefined if the user may not rename speakers. */
  onRename?: (speakerId: string, name: string) => Promise<boolean>;
}

/** Shows the name of a speaker, with a button that replaces the name with a form. */
export function TranscriptSpeaker({
  label: { text, tentative, hint },
  speakerId,
  onRename,
}: TranscriptSpeakerProps) {
  const { t } = useTranslation();
  const [isRenaming, setRenaming] = useState(false);
  const editButton = useRef<HTMLButtonElement>(null);

  function close(): void {
    flushSync(() => setRenaming(false));
    // While the name was being saved, the user may have begun to edit the next name, or scrolled on.
    if (document.activeElement === document.body)
      editButton.current?.focus({ preventScroll: true });
  }

  if (isRenaming && speakerId && onRename) {
    return (
      <NameForm
        name={text}
        label={t('speakerReview.name')}
        hint={t('detail.speakerLines')}
        onSave={(name) => onRename(speakerId, name)}
        onClose={close}
      />
    );
  }
  return (
    <>
      <span
        className={cn('vl-speaker-label', tentative && 'vl-speaker--tentative')}
        data-tooltip={tentative ? hint : undefined}
      >
        {text}
        {tentative && hint && <span className="sr-only">{hint}</span>}
      </span>
      {speakerId && onRename && (
        <IconButton
          ref={editButton}
          className="vl-transcript-rename vl-reach"
          aria-label={t('common.editNamed', { name: text })}
          onClick={() => setRenaming(true)}
        />
      )}
    </>
  );
}
