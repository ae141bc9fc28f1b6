import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import type { TranscriptSpeakerLabel } from './speakerLabels.ts';
import { SpeakerRename } from './SpeakerRename.tsx';

interface TranscriptSpeakerProps {
  label: TranscriptSpeakerLabel;
  speakerId?: string;
  countLines: (speakerId: string) => number;
  /** Resolves to whether the name was saved. Undefined if the user may not rename speakers. */
  onRename?: (speakerId: string, name: string) => Promise<boolean>;
}

/** Shows the name of a speaker, with a button that replaces the name with a form. */
export function TranscriptSpeaker({
  label: { text, tentative, hint },
  speakerId,
  countLines,
  onRename,
}: TranscriptSpeakerProps) {
  const { t } = useTranslation();
  // Whether the form is open. Undefined until its first use, so that the button doesn't take the focus at first.
  const [renaming, setRenaming] = useState<boolean>();
  if (renaming && speakerId && onRename) {
    return (
      <SpeakerRename
        name={text}
        lines={countLines(speakerId)}
        onRename={(name) => onRename(speakerId, name)}
        onClose={() => setRenaming(false)}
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
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the form had the focus that stood here
          autoFocus={renaming === false}
          className="vl-transcript-rename vl-reach"
          aria-label={t('common.editNamed', { name: text })}
          onClick={() => setRenaming(true)}
        />
      )}
    </>
  );
}
