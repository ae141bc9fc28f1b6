/*
 * Runs one dictation at a time for a text field and hands its state and controls to the component.
 * `start` loads the session code, and the session then reports back through callbacks: spoken text
 * goes through `DictatedText` into the field, and the finished outcome goes to `usePolishedWords`,
 * which may swap in refined words. The ref `running` is the shared state that decides whether a
 * dictation exists. It is set before the code loads and cleared when the status becomes `idle`, so
 * `stop` and `undo` also work while no session exists yet.
 */
import { useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { DictationCapabilitiesRecord, DictationSceneName } from './calls.ts';
import { canDictate, loadDictationCapabilities } from './capabilities.ts';
import { DictatedText } from './dictatedText.ts';
import { FieldsSeenContext } from './fieldsSeen.ts';
import type { DictationSessionHandle, DictationStatus } from './session.ts';
import { usePolishedWords } from './usePolishedWords.ts';
import { type TextFieldTarget, useTextField } from './useTextField.ts';

export interface DictationTarget extends TextFieldTarget {
  /**
   * Decides with the capabilities whether `start` does anything, and is passed on to the session
   * and to the feedback about reverted words.
   */
  scene: DictationSceneName;
  disabled?: boolean;
  onStatusChange?: (status: DictationStatus) => void;
}

/** Loads the code for sessions when the user dictates for the first time. */
const loadSession = () => loadWithChunkReload('dictation', () => import('./session.ts'));

interface Dictation {
  /** Undefined until the code for sessions has loaded. */
  session?: DictationSessionHandle;
  /** Text of the field when the dictation started. */
  before: string;
}

/** Lets the user dictate into a text field. */
export function useDictation(target: DictationTarget) {
  const { scene, value, disabled } = target;
  const showToast = useToast();
  const report = useErrorToast();
  const latest = useLatest(target);
  const field = useTextField(target);
  const polishedWords = usePolishedWords(field, value, scene);
  const [capabilities, setCapabilities] = useState<DictationCapabilitiesRecord>();
  const [status, setStatus] = useState<DictationStatus>('idle');
  // The current dictation, from `start` until the status is `idle`. It is a ref because callbacks
  // and code after an `await` must see the present value, not that of their render.
  const running = useRef<Dictation>(undefined);
  /** Closes the message that the last dictation has reached its time limit. */
  const closeNotice = useRef<() => void>(undefined);

  useEffect(() => {
    let isShown = true;
    void loadDictationCapabilities().then((answer) => isShown && setCapabilities(answer));
    return () => {
      isShown = false;
      // The session exists only once its code has loaded. Clearing the ref covers the time before:
      // a `start` that is still waiting then finds another value and opens no session for a field
      // that is gone.
      running.current?.session?.cancel();
      running.current = undefined;
    };
  }, []);

  // The session calls this long after the render that started it, so the callback of the target is
  // read through `latest`. The status `idle` also clears `running`, which lets the next `start`
  // pass its check.
  function changeStatus(next: DictationStatus): void {
    if (next === 'idle') running.current = undefined;
    setStatus(next);
    latest.current.onStatusChange?.(next);
  }

  async function start(): Promise<void> {
    if (!capabilities || !canDictate(capabilities, scene)) return;
    if (disabled || running.current) return;
    closeNotice.current?.();
    // Forgets the words of the previous dictation, so `revert` is no longer offered for them.
    polishedWords.track(undefined);
    // A text editor begins a new dictated text now, so read the field only after this.
    flushSync(() => changeStatus('connecting'));
    const beginning = field.read();
    const dictation: Dictation = { before: beginning.value };
    // Set before the first `await`, so a second `start` returns early, and `stop` or `undo` can
    // find this dictation while the code loads.
    running.current = dictation;
    const sessions = await loadSession().catch((failure: unknown) => {
      changeStatus('idle');
      report(failure);
    });
    // The dictation may have ended during loading. If the user stops and starts again meanwhile,
    // `running` holds a different object, so comparing identity keeps the first call from opening
    // a second session.
    if (!sessions || running.current !== dictation) return;

    const text = new DictatedText(beginning);
    const show = (spoken: string) => {
      const change = text.apply(spoken, field.read(), field.isFocused());
      if (!change) return;
      // Writing renders the field at once, and `usePolishedWords` follows each new value, so the
      // new words must be tracked before the write.
      polishedWords.track(change.words);
      field.write(change.value, change.caret);
    };
    dictation.session = sessions.startDictationSession({
      scene,
      capabilities,
      onStatus: changeStatus,
      onPartial: show,
      onRawFinal: show,
      onCompleted(outcome) {
        // Shows the exact words first, because polishing replaces them in the field. If only the
        // refined text exists, it is shown directly, and `polish` changes nothing since it needs
        // both texts.
        show(outcome.raw_text || outcome.refined_text);
        polishedWords.polish(outcome);
      },
      onTimeLimit() {
        // The user may look elsewhere while speaking, so the message stays.
        closeNotice.current = showToast(t('dictation.timeLimit'), 'warning', { persistent: true });
      },
      onFailed: (message) => showToast(message, 'error'),
    });
  }

  function stop(): void {
    // Without a session the code is still loading or nothing runs. The status `idle` then clears
    // `running`, and a waiting `start` gives up.
    const session = running.current?.session;
    if (session) session.stop();
    else changeStatus('idle');
  }

  /** Cancels the dictation and restores the text from before. */
  function undo(): void {
    // Kept in a constant, because `changeStatus('idle')` clears the ref before `before` is used
    // below.
    const dictation = running.current;
    if (!dictation) return;
    if (dictation.session) dictation.session.cancel();
    else changeStatus('idle');
    if (field.read().value !== dictation.before) field.write(dictation.before);
  }

  const isSeen = useContext(FieldsSeenContext);
  const isRecorded = useRecorderStore(({ phase }) => phase === 'starting' || phase === 'recording');
  // Stops a running dictation when the field goes out of sight or the recorder starts. The check
  // of `running` matters because the effect also runs on mount, where `stop` would report `idle`
  // for nothing.
  const stopUnseen = useEffectEvent(() => {
    if (running.current && (!isSeen || isRecorded)) stop();
  });
  useEffect(() => stopUnseen(), [isSeen, isRecorded]);

  return { capabilities, status, start, stop, undo, revert: polishedWords.revert };
}

export type FieldDictation = ReturnType<typeof useDictation>;
