import { useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import type { TranscriptSpeakerLabel } from './speakerLabels.ts';
import { SpeakerRename } from './SpeakerRename.tsx';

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
  /** Set when the form closes while the focus is in it. The button then takes the focus. */
  const takesFocus = useRef(false);
  if (isRenaming && speakerId && onRename) {
    return (
      <SpeakerRename
        name={text}
        onRename={(name) => onRename(speakerId, name)}
        onClose={(hasFocus) => {
          takesFocus.current = hasFocus;
          setRenaming(false);
        }}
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
          ref={(button) => {
            if (takesFocus.current) button?.focus();
            takesFocus.current = false;
          }}
          className="vl-transcript-rename vl-reach"
          aria-label={t('common.editNamed', { name: text })}
          onClick={() => setRenaming(true)}
        />
      )}
    </>
  );
}
