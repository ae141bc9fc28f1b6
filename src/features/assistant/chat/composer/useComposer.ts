/*
 * Brings together what the composer needs: the shown draft, the lists of moments and skills, the
 * dictation status and the actions on them. The draft lives in the chat store, so the values here
 * follow from it at each render, and actions write back through changeShownDraft. Each key press
 * passes through handleKey, which tries mode change, skill removal and the open lists before it
 * sends.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import type { DictationStatus } from '#features/dictation/session.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { CHAT_INPUT_LIMIT, countGraphemes } from '#ui/form/chatInputLimit.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { executionModeOf } from '../chatState.ts';
import { useChatStore } from '../chatStore.ts';
import { executionModeText, nextExecutionMode } from '../executionMode.ts';
import { maxAttachments } from '../send/turnReferences.ts';
import { isAtWork } from '../threads/thread.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { changeShownDraft, shownDraft, useShownDraft } from './shownDraft.ts';
import { useMentions } from './useMentions.ts';
import { useSkillPicker } from './useSkillPicker.ts';

/** Returns the state and the actions of the composer, in which the user writes the next message. */
export function useComposer(workspace: ChatWorkspace) {
  const { sending } = workspace;
  const { t } = useTranslation();
  const show = useToast();
  const id = useId();
  const { text: draft, attachments, moments, skill } = useShownDraft();
  const canMention = useMomentStore(hasMoments);
  const { skills: hasSkills } = useAssistantCapabilities();
  // Any status but idle blocks sending, both through canSend and through the Enter key.
  const [dictation, setDictation] = useState<DictationStatus>('idle');

  const busy = useThreadBusy();
  const mentions = useMentions(workspace, !busy);
  // Needs the result of useMentions, so it has to come after it. An open list of moments keeps the
  // list of skills closed, so the two never compete for the same key.
  const skills = useSkillPicker(workspace, draft, hasSkills && !busy && !mentions.open);
  const length = countGraphemes(draft);
  const isTooLong = length > CHAT_INPUT_LIMIT;
  // A chosen skill counts as words, so it can be sent without any text.
  const hasWords = draft.trim() !== '' || skill !== undefined;
  const hasReferences = attachments.length > 0 || moments.length > 0;

  function addAttachments(files: Iterable<File>): void {
    const { files: accepted, skippedKey } = assetFileRules.admit(files);
    if (skippedKey) show(t(skippedKey), 'error');
    // Reads the draft at the time of the call and not the attachments of the last render, which
    // would lose files that were added in between.
    const all = [...shownDraft().attachments, ...accepted];
    if (all.length > maxAttachments) show(t('chat.tooManyFiles', { n: maxAttachments }), 'error');
    // Keeps the earliest files. If two places are free and three files come, the first two are
    // added and the third is dropped with the message above.
    changeShownDraft({ attachments: all.slice(0, maxAttachments) });
  }

  function chooseNextMode(): void {
    const chat = useChatStore.getState();
    // One thread at work is enough to keep the mode, even if it isn't the one that is shown.
    if (chat.threads.some(isAtWork)) return;
    const mode = nextExecutionMode(executionModeOf(chat));
    chat.setExecutionMode(mode);
    // Show the new mode, because the user may have pressed Shift+Tab only to move the focus.
    show(executionModeText(t, mode), 'info');
  }

  function handleKey(event: KeyboardEvent<HTMLTextAreaElement>): void {
    // While an input method composes a word, Enter and the arrow keys belong to it.
    if (isComposing(event.nativeEvent)) return;
    const { selectionStart, selectionEnd } = event.currentTarget;
    // With a selection that begins at 0, Backspace has text to delete, so the skill stays.
    const isAtStart = selectionStart === 0 && selectionEnd === 0;
    if (event.key === 'Tab' && event.shiftKey) {
      event.preventDefault();
      chooseNextMode();
    } else if (event.key === 'Backspace' && skill && isAtStart) {
      event.preventDefault();
      changeShownDraft({ skill: undefined });
    } else if (skills.handleKey(event) || mentions.handleKey(event)) {
      // An Enter that picks an option must not also send the message.
      return;
    } else if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      // Don't send during dictation. The next spoken words would put the sent text back into the field.
      if (dictation === 'idle') void sending.submit(draft);
    }
  }

  return {
    ...workspace,
    id,
    draft,
    length,
    isTooLong,
    busy,
    canSend: (hasWords || hasReferences) && !isTooLong && dictation === 'idle',
    /** Set when something is attached, but no text says what to do with it. */
    lacksWords: !hasWords && hasReferences,
    /** Undefined until the client knows whether there are any moments. */
    canMention,
    hasSkills,
    mentions,
    skills,
    setDictation,
    addAttachments,
    handleKey,
  };
}

export type Composer = ReturnType<typeof useComposer>;
