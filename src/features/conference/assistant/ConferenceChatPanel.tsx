/*
 * Puts the chat of a session together from the message log, the retry controls and the composer.
 * The chat model comes from outside with the messages and the request state, the draft text lives
 * here, and the quote belongs to the parent. Typed questions and suggested ones both go through
 * one function, which checks them, clears draft and quote, and passes them to the model. A newly
 * selected quote can fill an empty draft.
 */
import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import { chatInputTooLong, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { CircleQuestionMarkIcon, RotateCwIcon, XIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { Announcement } from '#ui/status/Announcement.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';
import { ConferenceChatBubble } from './ConferenceChatBubble.tsx';
import { ConferenceChatComposer } from './ConferenceChatComposer.tsx';
import type { ConferenceChatModel } from './useConferenceChat.ts';
import './assistant.css';

interface ConferenceChatPanelProps {
  chat: ConferenceChatModel;
  sessionTitle: string;
  /** Names of the speakers, by speaker id. */
  speakerNames: ReadonlyMap<string, string>;
  /** Transcript line that the next question is about. */
  selectedTranscript?: ConferenceTranscriptQuote;
  onClearTranscript: () => void;
  onClose?: () => void;
}

/** Suggests questions while the chat is empty. */
function Starters({
  speakerNames,
  disabled,
  onAsk,
}: Pick<ConferenceChatPanelProps, 'speakerNames'> & {
  disabled: boolean;
  onAsk: (text: string) => void;
}) {
  const { t } = useTranslation();
  // Takes the first name in the map's insertion order. An empty map gives undefined, and the
  // question about the topic is suggested instead.
  const [speaker] = speakerNames.values();
  const questions = [
    speaker
      ? t('conference.chat.suggestionSpeaker', { speaker })
      : t('conference.chat.suggestionTopic'),
    t('conference.chat.suggestionPractice'),
  ];
  return (
    <div className="grid flex-1 content-center justify-items-center gap-2.5 text-balance text-muted">
      <CircleQuestionMarkIcon size={26} strokeWidth={1.5} />
      {questions.map((question) => (
        <Button
          key={question}
          variant="outline"
          size="sm"
          disabled={disabled}
          onClick={() => onAsk(question)}
        >
          {question}
        </Button>
      ))}
    </div>
  );
}

/** Shows a visitor's chat with the assistant of a session. */
export function ConferenceChatPanel({
  chat,
  sessionTitle,
  speakerNames,
  selectedTranscript,
  onClearTranscript,
  onClose,
}: ConferenceChatPanelProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const list = useRef<HTMLDivElement>(null);
  const [text, setText] = useState('');
  const { messages, loading, chatting, acceptingMessages, error, canRetry } = chat;
  const { onScroll, onWheelCapture, followLatest } = useScrollFollow(list, messages.length === 0);

  // Remembers the quote that was last handled, to notice a new one during rendering. It starts as
  // undefined, so a quote that is present at the first render counts as new.
  const [knownQuote, setKnownQuote] = useState<ConferenceTranscriptQuote>();
  if (knownQuote !== selectedTranscript) {
    // Has to be set whenever the condition holds: React renders again at once after a state change
    // during rendering, and the condition must be false by then or it would loop.
    setKnownQuote(selectedTranscript);
    // Text that the user has already typed is kept. Removing the quote later doesn't remove the
    // prefilled question.
    if (selectedTranscript && !text) setText(t('conference.chat.explainSelection'));
  }

  function ask(question: string): void {
    // Repeated here because the Enter key and the suggestions don't pass the Send button's checks.
    // The draft stays, so a question that was refused during loading can be sent afterwards.
    if (!question.trim() || loading || chatting || !acceptingMessages) return;
    // Returns before the draft is cleared, so that the user can shorten the text.
    if (isChatInputTooLong(question)) {
      toast(chatInputTooLong(), 'info');
      return;
    }
    // Also discards an unsent draft when a suggestion is clicked.
    setText('');
    onClearTranscript();
    followLatest();
    // Still sends the quote, although it was cleared above: selectedTranscript is the value of
    // this render, and clearing affects only a later one.
    void chat.send(question, selectedTranscript);
  }

  function content(): ReactNode {
    // Messages take precedence over the loading state, so a chat that already has some keeps them
    // in view instead of showing the spinner.
    if (messages.length > 0) {
      return messages.map((message) => (
        <ConferenceChatBubble
          key={message.message_id}
          message={message}
          speakerNames={speakerNames}
        />
      ));
    }
    if (loading) {
      return (
        <output className="flex items-center justify-center gap-2 py-8 text-sm text-muted">
          <Spinner size={16} />
          {t('common.loading')}
        </output>
      );
    }
    return <Starters speakerNames={speakerNames} disabled={!acceptingMessages} onAsk={ask} />;
  }

  const last = messages.at(-1);
  // Stays empty while the last message is a question or a pending answer. The log itself has
  // aria-live off, so growing text isn't read out in fragments.
  const answer = last?.role === 'assistant' && !last.pending ? last.content : '';

  const title = t('conference.chat.title');
  return (
    <section aria-label={title} className="vl-conference-chat">
      <header>
        <QuendrelCube phase={23} className="size-9 shrink-0" />
        <div className="min-w-0 flex-1">
          <h2>{title}</h2>
          <p>{sessionTitle}</p>
        </div>
        <IconButton
          aria-label={t('conference.chat.reload')}
          disabled={loading || chatting}
          onClick={() => void chat.reload()}
        >
          <RotateCwIcon size={16} />
        </IconButton>
        {onClose && (
          <IconButton aria-label={t('common.close')} onClick={onClose}>
            <XIcon size={18} />
          </IconButton>
        )}
      </header>
      <div
        ref={list}
        role="log"
        aria-live="off"
        className="vl-conference-chat__messages"
        onScroll={onScroll}
        onWheelCapture={onWheelCapture}
      >
        {content()}
      </div>
      {/* Screen readers read an answer when it is complete, but not the answers that were loaded with the chat. */}
      {!loading && <Announcement text={markdownPlainText(answer)} />}
      {error && canRetry && (
        <Button variant="ghost" size="sm" className="self-center" onClick={() => void chat.retry()}>
          <RotateCwIcon size={14} />
          {t('common.retry')}
        </Button>
      )}
      {error && !canRetry && <ErrorNotice message={error} onRetry={chat.reload} />}
      <ConferenceChatComposer
        chat={chat}
        text={text}
        onChange={setText}
        quote={selectedTranscript}
        onClearQuote={onClearTranscript}
        onAsk={() => ask(text)}
      />
    </section>
  );
}
