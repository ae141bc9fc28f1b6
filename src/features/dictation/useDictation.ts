import { type RefObject, useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { flushSync } from 'react-dom';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { t } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { dictationApi } from './api.ts';
import type { DictationCapabilitiesRecord, DictationSceneName } from './calls.ts';
import { canDictate, loadDictationCapabilities } from './capabilities.ts';
import { DictatedText, type FieldState } from './dictatedText.ts';
import { editDistance } from './editDistance.ts';
import { FieldsSeenContext } from './fieldsSeen.ts';
import type { DictationOutcome, DictationSessionHandle, DictationStatus } from './session.ts';

export interface DictationTarget {
  scene: DictationSceneName;
  value: string;
  /** Receives the new text, and the position of the caret if known. */
  onChange: (value: string, caret?: number) => void;
  disabled?: boolean;
  onStatusChange?: (status: DictationStatus) => void;
  /** Field whose caret and selection are used. Without a field, the dictated text is added at the end. */
  inputRef?: RefObject<HTMLTextAreaElement | HTMLInputElement | null>;
}

/** Loads the code for sessions when the user dictates for the first time. */
const loadSession = () => loadWithChunkReload('dictation', () => import('./session.ts'));

interface Dictation {
  session?: DictationSessionHandle;
  /** Text of the field when the dictation started. */
  before: string;
  text: DictatedText;
}

/** Lets the user dictate into a text field. */
export function useDictation(target: DictationTarget) {
  const showToast = useToast();
  const report = useErrorToast();
  const [capabilities, setCapabilities] = useState<DictationCapabilitiesRecord>();
  const [status, setStatus] = useState<DictationStatus>('idle');
  const [polished, setPolished] = useState<DictationOutcome>();
  // If the field was emptied, there are no exact words to restore.
  if (polished && target.value === '') setPolished(undefined);
  const running = useRef<Dictation>(undefined);
  /** Text of the last dictation, so that it can still be replaced with the exact words. */
  const dictated = useRef<DictatedText>(undefined);
  useEffect(() => dictated.current?.follow(target.value), [target.value]);
  const latest = useLatest(target);
  /** Closes the message that the last dictation has reached its time limit. */
  const closeNotice = useRef<() => void>(undefined);

  useEffect(() => {
    let isShown = true;
    void loadDictationCapabilities().then((answer) => isShown && setCapabilities(answer));
    return () => {
      isShown = false;
      running.current?.session?.cancel();
      running.current = undefined;
    };
  }, []);

  function readField(): FieldState {
    const field = latest.current.inputRef?.current;
    const value = field?.value ?? latest.current.value;
    const end = field?.selectionEnd ?? value.length;
    return { value, start: field?.selectionStart ?? end, end };
  }

  /** Renders the new text at once. Otherwise the next text from the service would be compared with the old value. */
  function write(value: string, caret?: number): void {
    flushSync(() => latest.current.onChange(value, caret));
    const field = latest.current.inputRef?.current;
    if (caret !== undefined && field && field === document.activeElement)
      field.setSelectionRange(caret, caret);
  }

  function follow(next: DictationStatus): void {
    if (next === 'idle') running.current = undefined;
    setStatus(next);
    latest.current.onStatusChange?.(next);
  }

  async function start(): Promise<void> {
    if (!capabilities || !canDictate(capabilities, target.scene)) return;
    if (target.disabled || running.current) return;
    closeNotice.current?.();
    // A text editor begins a new dictated text now, so read the field only after this.
    flushSync(() => follow('connecting'));
    const field = readField();
    const dictation: Dictation = { before: field.value, text: new DictatedText(field) };
    running.current = dictation;
    dictated.current = dictation.text;
    setPolished(undefined);
    let startDictationSession;
    try {
      ({ startDictationSession } = await loadSession());
    } catch (failure) {
      follow('idle');
      report(failure);
    }
    if (!startDictationSession || running.current !== dictation) return;

    const show = (text: string) => {
      const isFocused = latest.current.inputRef?.current === document.activeElement;
      const change = dictation.text.apply(text, readField(), isFocused);
      if (change) write(change.value, change.caret);
    };
    dictation.session = startDictationSession({
      scene: target.scene,
      capabilities,
      onStatus: follow,
      onPartial: show,
      onRawFinal: show,
      onCompleted(outcome) {
        const { raw_text: raw, refined_text: refined } = outcome;
        show(raw || refined);
        if (!raw || !refined || raw === refined) return;
        const change = dictation.text.replace(readField(), raw, refined);
        if (!change) return;
        write(change.value, change.caret);
        setPolished(outcome);
      },
      onTimeLimit() {
        // The user may look elsewhere while speaking, so the message stays.
        closeNotice.current = showToast(t('dictation.timeLimit'), 'warning', { persistent: true });
      },
      onFailed: (message) => showToast(message, 'error'),
    });
  }

  function stop(): void {
    const session = running.current?.session;
    if (session) session.stop();
    else follow('idle');
  }

  const isSeen = useContext(FieldsSeenContext);
  const isRecorded = useRecorderStore(({ phase }) => phase === 'starting' || phase === 'recording');
  const stopUnseen = useEffectEvent(() => {
    if (running.current && (!isSeen || isRecorded)) stop();
  });
  useEffect(() => stopUnseen(), [isSeen, isRecorded]);

  return {
    capabilities,
    status,
    start,
    stop,
    /** Cancels the dictation and restores the text from before. */
    undo() {
      const dictation = running.current;
      if (!dictation) return;
      if (dictation.session) dictation.session.cancel();
      else follow('idle');
      if (readField().value !== dictation.before) write(dictation.before);
    },
    /** Replaces the polished text with the exact words. Undefined if there is no polished text. */
    revert:
      polished &&
      (() => {
        const { session_id, raw_text: raw, refined_text: refined, metrics } = polished;
        setPolished(undefined);
        const field = readField();
        const change = dictated.current?.replace(field, refined, raw);
        // If the field contains only a beginning of the exact words, restore all of them.
        if (change) write(change.value, change.caret);
        else if (raw.startsWith(field.value)) write(raw);
        const feedback = {
          session_id,
          scene: target.scene,
          reverted_to_raw: true,
          edit_distance: editDistance(refined, raw),
          metrics,
        };
        // The feedback only informs the service, so a failure doesn't matter to the user.
        void dictationApi.submitDictationFeedback(feedback).catch(() => {});
      }),
  };
}

export type FieldDictation = ReturnType<typeof useDictation>;
