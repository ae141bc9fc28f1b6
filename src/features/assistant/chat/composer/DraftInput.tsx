import {
  type ClipboardEvent,
  type FocusEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { copiedPictures } from '#ui/environment/copiedPictures.ts';
import { resizeDraftInput, setDraft, showDraft } from './draftField.ts';
import type { Composer } from './useComposer.ts';

interface DraftInputProps {
  composer: Composer;
  /** Whether the character count is shown below the field. */
  counted: boolean;
}

function hintKey({ canMention, hasSkills }: Composer) {
  if (canMention) return hasSkills ? 'chat.mentionPlaceholderSkills' : 'chat.mentionPlaceholder';
  return hasSkills ? 'chat.inputPlaceholderSkills' : 'chat.inputPlaceholder';
}

/**
 * Shows the draft in the field, and adapts the height of the field. React doesn't control the field's value, because it
 * would replace the whole text, and the user couldn't undo that.
 */
function useDraftInField({ field, draft }: Composer, language: string) {
  const [initialText] = useState(draft);
  const isShowing = useRef(false);
  useLayoutEffect(() => {
    isShowing.current = true;
    showDraft(field.current!, draft);
    isShowing.current = false;
    resizeDraftInput(field.current!);
    // An empty field is as high as its placeholder, which depends on the language.
  }, [field, draft, language]);
  useEffect(() => {
    let width = 0;
    const observer = new ResizeObserver(([entry]) => {
      if (entry!.contentRect.width === width) return;
      width = entry!.contentRect.width;
      if (field.current) resizeDraftInput(field.current);
    });
    observer.observe(field.current!.parentElement!);
    return () => observer.disconnect();
  }, [field]);
  return { initialText, isShowing };
}

/** Shows the text field for the next message. */
export function DraftInput({ composer, counted }: DraftInputProps) {
  const { t, language } = useTranslation();
  const { id, field, mentions, skills } = composer;

  const { initialText, isShowing } = useDraftInField(composer, language);

  function addPastedPictures(event: ClipboardEvent) {
    const pictures = copiedPictures(event.clipboardData).filter(assetFileRules.isImage);
    if (pictures.length === 0) return;
    event.preventDefault();
    composer.addAttachments(pictures);
  }

  function leave({ relatedTarget }: FocusEvent) {
    if (document.getElementById(`${id}-panel`)?.contains(relatedTarget)) return;
    mentions.close();
    if (skills.open) skills.close();
  }

  const list = (skills.open && 'skill') || (mentions.open && 'mention');
  const option = skills.open ? skills.index : mentions.index;
  return (
    <>
      <span id={`${id}-hint`} hidden>
        {t(hintKey(composer))}
      </span>
      <textarea
        ref={field}
        rows={1}
        defaultValue={initialText}
        placeholder={t('chat.composerPlaceholder')}
        aria-label={t('chat.inputPlaceholder')}
        aria-invalid={composer.isTooLong}
        aria-describedby={counted ? `${id}-hint ${id}-limit` : `${id}-hint`}
        aria-autocomplete="list"
        aria-controls={list ? `${id}-${list}s` : undefined}
        aria-activedescendant={list && option >= 0 ? `${id}-${list}-${option}` : undefined}
        className="vl-chat-composer__field"
        onChange={({ currentTarget }) => {
          // `showDraft` fires the same event as typing.
          if (isShowing.current) return;
          setDraft(currentTarget.value);
          mentions.update(currentTarget);
        }}
        onSelect={({ currentTarget }) => mentions.isActive && mentions.update(currentTarget)}
        onClick={({ currentTarget }) => {
          skills.reopen();
          mentions.update(currentTarget);
        }}
        // `focusComposer` keeps the on-screen keyboard closed until the user taps the field.
        onPointerDown={({ currentTarget }) => (currentTarget.inputMode = 'text')}
        onBlur={leave}
        onPaste={addPastedPictures}
        onKeyDown={composer.handleKey}
      />
    </>
  );
}
