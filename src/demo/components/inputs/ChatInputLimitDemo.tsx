/*
 * Combines a chat field with its length hint, execution mode menus and a send button that only
 * clears the text. The length check is derived from the text on each render and drives both
 * `aria-invalid` and the send button. One `mode` state feeds both menus and the keyboard shortcut,
 * so they stay in step.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { ExecutionModeMenu } from '#features/assistant/chat/composer/ExecutionModeMenu.tsx';
import { type ExecutionMode, nextExecutionMode } from '#features/assistant/chat/executionMode.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { CHAT_INPUT_LIMIT, countGraphemes } from '#ui/form/chatInputLimit.ts';
import { ChatInputLimitHint } from '#ui/form/ChatInputLimitHint.tsx';

/**
 * The first length is still allowed and the second is one too many, so the two buttons show both
 * sides of the limit.
 */
const fillings = [CHAT_INPUT_LIMIT, CHAT_INPUT_LIMIT + 1];

/** Shows how a chat field reacts to a message that reaches or exceeds the maximum length. */
export function ChatInputLimitDemo() {
  const { t } = useTranslation();
  const limitId = useId();
  const [text, setText] = useState('');
  const [mode, setMode] = useState<ExecutionMode>('auto');
  const count = countGraphemes(text);
  // Text that is too long is kept, not cut off, so the user can shorten it. Exactly
  // `CHAT_INPUT_LIMIT` is still valid.
  const isTooLong = count > CHAT_INPUT_LIMIT;

  function handleKeyDown(event: KeyboardEvent) {
    // Only Shift+Tab changes the mode. Plain Tab still leaves the field, and keys pressed during
    // input method composition are left to the input method.
    if (event.key !== 'Tab' || !event.shiftKey || isComposing(event.nativeEvent)) return;
    // Without this, the browser would also move the focus to the previous control.
    event.preventDefault();
    setMode(nextExecutionMode(mode));
  }

  return (
    <div className="grid gap-2">
      <textarea
        rows={2}
        value={text}
        aria-label={t('chat.inputPlaceholder')}
        aria-invalid={isTooLong}
        aria-describedby={limitId}
        className="vl-input resize-none"
        onChange={({ target }) => setText(target.value)}
        onKeyDown={handleKeyDown}
      />
      <ChatInputLimitHint id={limitId} count={count} />
      <div className="flex flex-wrap items-center gap-2">
        <ExecutionModeMenu value={mode} disabled={false} onChange={setMode} />
        <ExecutionModeMenu disabled value={mode} onChange={setMode} />
        {fillings.map((length) => (
          <Button
            key={length}
            variant="secondary"
            size="sm"
            onClick={() => setText('字'.repeat(length))}
          >
            {length}
          </Button>
        ))}
        <Button size="sm" disabled={isTooLong || text.trim() === ''} onClick={() => setText('')}>
          {t('common.send')}
        </Button>
      </div>
    </div>
  );
}
