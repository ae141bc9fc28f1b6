import { type KeyboardEvent, useId, useState } from 'react';
import type { DictationStatus } from '#features/dictation/session.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUnkeptNotice } from '#ui/saving/useUnkeptNotice.ts';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { draftIn, useDraftStore } from '../drafts.ts';
import { executionModeText, nextExecutionMode } from '../executionMode.ts';
import { CHAT_INPUT_LIMIT, countGraphemes } from '#ui/form/chatInputLimit.ts';
import { useThreadMeeting } from '../meeting/useThreadMeeting.ts';
import { useChatStore } from '../chatStore.ts';
import { maxAttachments, turnReferences, withoutReference } from '../send/turnReferences.ts';
import { isAnswering } from '../threads/thread.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import { inputOf } from '../turnInputs.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { writeOn } from './draftField.ts';
import { changeTurnInput, useTurnInput } from './activeTurnInput.ts';
import { useMentions } from './useMentions.ts';
import { useSkillPicker } from './useSkillPicker.ts';

/** What both composers show and do. */
export function useComposer(workspace: ChatWorkspace) {
  const { place, sending, field } = workspace;
  const { t } = useTranslation();
  const show = useToast();
  const tellUnkept = useUnkeptNotice();
  const id = useId();
  const thread = useActiveThread();
  const draft = useDraftStore((drafts) => draftIn(drafts, thread));
  const turn = useTurnInput();
  const executionMode = useChatStore((store) => store.executionMode);
  const othersAnswer = useChatStore(({ threads }) => threads.some(isAnswering));
  const canMention = useMomentStore(hasMoments);
  const { skills: hasSkills } = useAssistantCapabilities();
  const [dictation, setDictation] = useState<DictationStatus>('idle');

  const inThread = place.kind === 'thread';
  const bound = useThreadMeeting(thread.key);
  const meeting = inThread ? bound : undefined;

  const busy = useThreadBusy();
  const mentions = useMentions(workspace, !busy, meeting !== undefined);
  const skills = useSkillPicker(workspace, draft, hasSkills && !busy && !mentions.open);
  const length = countGraphemes(draft);
  const isTooLong = length > CHAT_INPUT_LIMIT;
  const hasWords = draft.trim() !== '' || turn.skill !== undefined;
  const hasReferences = turn.attachments.length > 0 || turn.moments.length > 0;

  const { setExecutionMode } = useChatStore.getState();

  function addAttachments(files: Iterable<File>): void {
    const { files: accepted, skippedKey } = assetFileRules.admit(files);
    if (skippedKey) show(t(skippedKey), 'error');
    const attachments = [...inputOf(thread.key).attachments, ...accepted];
    if (attachments.length > maxAttachments)
      show(t('chat.tooManyFiles', { n: maxAttachments }), 'error');
    const next = attachments.slice(0, maxAttachments);
    changeTurnInput({ attachments: next });
    void tellUnkept(next);
  }

  function handleKey(event: KeyboardEvent<HTMLTextAreaElement>): void {
    if (isComposing(event.nativeEvent)) return;
    const { selectionStart, selectionEnd } = event.currentTarget;
    const isAtStart = selectionStart === 0 && selectionEnd === 0;
    if (event.key === 'Tab' && event.shiftKey) {
      event.preventDefault();
      if (busy) return;
      const mode = nextExecutionMode(executionMode);
      setExecutionMode(mode);
      // Who only wanted to go back must not let the assistant act by itself unawares.
      show(executionModeText(t, mode), 'info');
    } else if (event.key === 'Backspace' && turn.skill && isAtStart) {
      event.preventDefault();
      changeTurnInput({ skill: undefined });
    } else if (skills.handleKey(event) || mentions.handleKey(event)) {
      return;
    } else if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      // The words that are still being spoken would come back into the emptied draft.
      if (dictation === 'idle') void sending.submit(draft);
    }
  }

  return {
    id,
    thread,
    draft,
    field,
    turn,
    references: turnReferences(turn),
    length,
    isTooLong,
    busy,
    canSend: (hasWords || hasReferences) && !isTooLong && dictation === 'idle',
    /** Only words say what is to be done with the rest. */
    lacksWords: !hasWords && hasReferences,
    /** Nothing while it is not known whether there are any moments. */
    canMention,
    hasSkills,
    mentions,
    skills,
    inThread,
    meeting,
    executionMode,
    modeLocked: othersAnswer || busy,
    setExecutionMode,
    setDictation,
    addAttachments,
    handleKey,
    removeReference: (index: number) => changeTurnInput((now) => withoutReference(now, index)),
    removeSkill() {
      changeTurnInput({ skill: undefined });
      writeOn(field.current);
    },
    send: () => void sending.submit(draft),
    stop: sending.stop,
  };
}

export type Composer = ReturnType<typeof useComposer>;
