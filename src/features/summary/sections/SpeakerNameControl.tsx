import { type KeyboardEvent, useContext, useEffect, useRef, useState } from 'react';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { SpeakerRenameContext } from '../card/contexts.ts';

interface SpeakerNameControlProps {
  name: string;
  /** Absent for a name that no speaker of the conversation goes by. */
  speakerId?: string;
}

/** The name of a speaker, which can be changed where the page allows it. */
export function SpeakerNameControl({ name, speakerId }: SpeakerNameControlProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const renamerOf = useContext(SpeakerRenameContext);
  const rename = speakerId ? renamerOf?.(speakerId) : undefined;
  /** Absent while nobody edits. */
  const [pending, setPending] = useState<string>();
  const [saving, setSaving] = useState(false);
  const isCommitting = useRef(false);
  const returnsFocus = useRef(false);
  const button = useRef<HTMLButtonElement>(null);
  const isEditing = pending !== undefined;

  useEffect(() => {
    if (isEditing || !returnsFocus.current) return;
    returnsFocus.current = false;
    button.current?.focus();
  }, [isEditing]);

  async function commit(): Promise<void> {
    const wanted = pending?.trim();
    if (isCommitting.current || !rename || wanted === undefined) return;
    if (!wanted || wanted === name) return setPending(undefined);
    isCommitting.current = true;
    setSaving(true);
    try {
      if (await rename(wanted)) setPending(undefined);
    } catch {
      showToast(t('common.saveFailed'), 'error');
    } finally {
      isCommitting.current = false;
      setSaving(false);
    }
  }

  function handleKey(event: KeyboardEvent): void {
    if (isComposing(event.nativeEvent) || saving) return;
    if (event.key === 'Escape') {
      event.stopPropagation();
      returnsFocus.current = true;
      setPending(undefined);
    } else if (event.key === 'Enter') {
      event.preventDefault();
      returnsFocus.current = true;
      void commit();
    }
  }

  function leave(): void {
    returnsFocus.current = false;
    void commit();
  }

  if (!rename) return <span className="vl-final-summary-speaker__name">{name}</span>;
  return (
    <span className="vl-final-summary-speaker__name">
      {isEditing ? (
        <input
          ref={selectAll}
          className="vl-u2-summary-speaker-name"
          aria-label={t('speakerReview.name')}
          value={pending}
          maxLength={longestSpeakerName}
          autoComplete="off"
          readOnly={saving}
          onChange={(event) => setPending(event.target.value)}
          onKeyDown={handleKey}
          onBlur={leave}
        />
      ) : (
        <button
          ref={button}
          type="button"
          className="vl-u2-summary-speaker-name"
          aria-label={t('common.editNamed', { name })}
          onClick={() => setPending(name)}
        >
          {name}
        </button>
      )}
    </span>
  );
}

function selectAll(field: HTMLInputElement | null): void {
  field?.focus({ preventScroll: true });
  field?.select();
}
