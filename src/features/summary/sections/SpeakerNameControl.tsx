import { useContext, useEffect, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { SpeakerRenameContext } from '../card/contexts.ts';
import { SpeakerNameEditor } from './SpeakerNameEditor.tsx';

interface SpeakerNameControlProps {
  name: string;
  /** Undefined if the name belongs to no speaker of the conversation. */
  speakerId?: string;
}

/** Shows the name of a speaker. If the page allows it, the user can change the name. */
export function SpeakerNameControl({ name, speakerId }: SpeakerNameControlProps) {
  const { t } = useTranslation();
  const renamerOf = useContext(SpeakerRenameContext);
  const rename = speakerId ? renamerOf?.(speakerId) : undefined;
  const [isEditing, setEditing] = useState(false);
  const returnsFocus = useRef(false);
  const button = useRef<HTMLButtonElement>(null);

  useEffect(() => {
    if (isEditing || !returnsFocus.current) return;
    returnsFocus.current = false;
    // The user may have scrolled on while the name was being saved.
    button.current?.focus({ preventScroll: true });
  }, [isEditing]);

  return (
    <span className="vl-final-summary-speaker__name">
      {!rename && name}
      {rename && isEditing && (
        <SpeakerNameEditor
          name={name}
          onRename={rename}
          onClose={(byKey) => {
            returnsFocus.current = byKey;
            setEditing(false);
          }}
        />
      )}
      {rename && !isEditing && (
        <button
          ref={button}
          type="button"
          className="vl-u2-summary-speaker-name"
          aria-label={t('common.editNamed', { name })}
          onClick={() => setEditing(true)}
        >
          {name}
        </button>
      )}
    </span>
  );
}
