/*
 * Draws the field for a question, with the quoted line above it and a button that sends, or that
 * stops an answer in progress. Text and quote belong to the parent and change only through the
 * callbacks; this component itself handles just the focus and the keys. A read-only note replaces
 * the field once the chat refuses messages and isn't loading.
 */
import { type KeyboardEvent, useEffect, useId, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { CHAT_INPUT_LIMIT, countGraphemes } from '#ui/form/chatInputLimit.ts';
import { ChatInputLimitHint } from '#ui/form/ChatInputLimitHint.tsx';
import { ArrowUpIcon, QuoteIcon, SquareIcon, XIcon } from '#ui/icons/icons.ts';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';
import { QuotedLine } from './QuotedLine.tsx';
import type { ConferenceChatModel } from './useConferenceChat.ts';

interface ConferenceChatComposerProps {
  chat: ConferenceChatModel;
  text: string;
  onChange: (text: string) => void;
  /** Transcript line that the next question is about. */
  quote?: ConferenceTranscriptQuote;
  onClearQuote: () => void;
  onAsk: () => void;
}

function QuoteChip({ quote, onClear }: { quote: ConferenceTranscriptQuote; onClear: () => void }) {
  const { t } = useTranslation();
  return (
    <div className="vl-conference-quote">
      <QuoteIcon size={14} />
      <QuotedLine quote={quote} />
      <IconButton aria-label={t('conference.chat.clearSelection')} onClick={onClear}>
        <XIcon size={14} />
      </IconButton>
    </div>
  );
}

/** Renders the field for the next question to the assistant. */
export function ConferenceChatComposer({
  chat,
  text,
  onChange,
  quote,
  onClearQuote,
  onAsk,
}: ConferenceChatComposerProps) {
  const { t } = useTranslation();
  const limitId = useId();
  const field = useRef<HTMLTextAreaElement>(null);
  const length = countGraphemes(text);
  // A text of exactly CHAT_INPUT_LIMIT still passes. A longer one can be typed, but it marks the
  // field as invalid and disables the button.
  const isTooLong = length > CHAT_INPUT_LIMIT;
  // Sending needs a truthy acceptingMessages, while the field below disappears only for an
  // explicit false. During loading the user can therefore type already, but not send.
  const isReady = chat.acceptingMessages && !chat.loading;

  // A new quote moves the focus to the field in the next frame, without scrolling the page. The
  // cleanup cancels a frame that is still due when the quote changes or the composer goes away.
  useEffect(() => {
    if (!quote) return undefined;
    const frame = requestAnimationFrame(() => field.current?.focus({ preventScroll: true }));
    return () => cancelAnimationFrame(frame);
  }, [quote]);

  function askByKey(event: KeyboardEvent) {
    // Shift+Enter keeps its usual line break, and an Enter that belongs to text composition, as
    // with a Chinese input method, must not send a half-written question.
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event.nativeEvent)) return;
    // Prevents the line break that Enter would add. This path bypasses the disabled state of the
    // button, so onAsk has to check the question itself, as ask in ConferenceChatPanel does.
    event.preventDefault();
    onAsk();
  }

  const label = t('conference.chat.placeholder');
  return (
    <footer className="vl-conference-composer">
      {quote && <QuoteChip quote={quote} onClear={onClearQuote} />}
      {chat.acceptingMessages !== false || chat.loading ? (
        <>
          <div className="vl-conference-composer__box">
            <textarea
              ref={field}
              rows={1}
              value={text}
              placeholder={label}
              aria-label={label}
              aria-invalid={isTooLong}
              aria-describedby={limitId}
              onChange={({ currentTarget }) => onChange(currentTarget.value)}
              onKeyDown={askByKey}
            />
            {chat.chatting ? (
              <Button
                size="icon-sm"
                className="rounded-full"
                aria-label={t('conference.chat.stop')}
                tooltip
                onClick={chat.cancel}
              >
                <SquareIcon size={12} fill="currentColor" />
              </Button>
            ) : (
              <Button
                size="icon-sm"
                className="rounded-full"
                aria-label={t('common.send')}
                disabled={isTooLong || !text.trim() || !isReady}
                onClick={onAsk}
              >
                <ArrowUpIcon size={18} />
              </Button>
            )}
          </div>
          <ChatInputLimitHint id={limitId} count={length} />
        </>
      ) : (
        <p className="px-2 py-1 text-sm text-muted">{t('conference.chat.readonly')}</p>
      )}
    </footer>
  );
}
