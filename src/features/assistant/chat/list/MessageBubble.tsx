/*
 * Renders one message as a question or an answer, depending on its role. An answer stacks the tool
 * activity, the text or a waiting indicator, the artifacts and a button for its references.
 * References open through the function from OpenBesideContext if that accepts them, and otherwise
 * in a dialog whose index is the only state kept here. The exported component is memoized with a
 * shallow comparison, so a changed message has to arrive as a new object to be rendered.
 */
import { memo, useContext, useMemo, useState } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { BookOpenIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { StreamingDots } from '#ui/status/StreamingDots.tsx';
import { ToolActivityTimeline } from '../../activity/ToolActivityTimeline.tsx';
import { ToolCallChips } from '../../activity/ToolCallChips.tsx';
import { ArtifactChipList } from '../../artifacts/ArtifactChipList.tsx';
import { AnswerText } from '../../references/AnswerText.tsx';
import { hasDisplayText } from '../../references/displayText.ts';
import { ReferenceDialog } from '../../references/ReferenceDialog.tsx';
import { OpenBesideContext } from '../../reviewPane.ts';
import { ReferenceChips } from '../composer/ReferenceChips.tsx';
import type { ChatMessageView } from '../threads/thread.ts';

interface MessageBubbleProps {
  message: ChatMessageView;
  /** Set in the workspace, where an answer lists all steps of the assistant. */
  thread: boolean;
  projectId?: string;
  /** The time in which the answer was made, in milliseconds since the epoch. */
  from: number;
  /**
   * The time of the next message, or Infinity for the newest one.
   */
  to: number;
}

/**
 * A question may consist of references alone, so the paragraph is left out when the text is empty.
 */
function Question({ message: { text, inputReferences = [] } }: MessageBubbleProps) {
  return (
    <div className="ml-auto grid max-w-[86%] justify-items-end gap-1.5">
      {inputReferences.length > 0 && (
        <div className="flex flex-wrap justify-end gap-1.5">
          <ReferenceChips variant="card" references={inputReferences} />
        </div>
      )}
      {text && (
        <p className={cn('vl-chat-question__text', isJapanese(text) && 'vl-japanese')}>{text}</p>
      )}
    </div>
  );
}

/** Shows which tools the assistant uses for an answer. */
function Activity({ message, thread, projectId, from, to }: MessageBubbleProps) {
  // Keeps the same object while both bounds are unchanged, so that a new render doesn't pass the
  // timeline a different window.
  const window = useMemo(() => ({ from, to }), [from, to]);
  if (!thread) return <ToolCallChips calls={message.toolCalls ?? []} />;
  return (
    <ToolActivityTimeline
      calls={message.toolCalls}
      running={message.pending ?? false}
      stopped={message.status === 'stopped'}
      projectId={projectId}
      window={window}
    />
  );
}

/**
 * Shows the number of the retry if there is one. Both 0 and undefined fall back to the usual text.
 */
function Thinking({ retryAttempt }: ChatMessageView) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center gap-2 text-sm text-muted">
      <StreamingDots label={t('common.loading')} />
      {retryAttempt ? (
        <output>{t('ui2.threadView.turn.retrying', { count: retryAttempt })}</output>
      ) : (
        t('chat.thinking')
      )}
    </div>
  );
}

/**
 * A shared constant, because a literal `[]` as the default would be a new array in each render.
 */
const none: [] = [];

function Answer(bubble: MessageBubbleProps) {
  const { t } = useTranslation();
  const { message, thread } = bubble;
  // Answers without `pending`, such as loaded ones, count as complete.
  const { pending = false, references = none, artifacts } = message;
  // Undefined means that the dialog is closed. Index 0 is the first reference, so test against
  // undefined and not for truthiness.
  const [openReference, setOpenReference] = useState<number>();
  const openBeside = useContext(OpenBesideContext);
  const title = t('chat.references', { n: references.length });
  // `openBeside` reports whether it has taken the sources. Only if it hasn't does the dialog open,
  // so the references never show in both places through one click.
  function showReference(index: number) {
    const sources = { kind: 'sources', key: message.id, title, references, index } as const;
    if (!openBeside(sources)) setOpenReference(index);
  }

  // The waiting indicator gives way to the text as soon as there is something to display, even if
  // the answer is still pending. The button for the references waits until the answer is complete.
  return (
    <div className="grid gap-3">
      <Activity {...bubble} />
      {pending && !hasDisplayText(message) ? (
        <Thinking {...message} />
      ) : (
        <AnswerText message={message} onOpenReference={showReference} />
      )}
      <ArtifactChipList artifacts={artifacts} />
      {references.length > 0 && !pending && (
        <Button
          variant="ghost"
          size="sm"
          className="-ml-3 justify-self-start"
          aria-haspopup={thread ? undefined : 'dialog'}
          onClick={() => showReference(0)}
        >
          <BookOpenIcon size={14} />
          {title}
          <ChevronRightIcon size={14} />
        </Button>
      )}
      <ReferenceDialog
        open={openReference !== undefined}
        references={references}
        initialIndex={openReference}
        onClose={() => setOpenReference(undefined)}
      />
    </div>
  );
}

/** Shows a message. Its heading is only for screen readers, because the layout shows who wrote the message. */
export const MessageBubble = memo((bubble: MessageBubbleProps) => {
  const { t } = useTranslation();
  // Any role other than `user` is rendered as an answer.
  const isQuestion = bubble.message.role === 'user';
  return (
    <>
      <h2 className="sr-only select-none">
        {t(isQuestion ? 'chat.referenceUser' : 'chat.referenceAssistantContext')}
      </h2>
      {isQuestion ? <Question {...bubble} /> : <Answer {...bubble} />}
    </>
  );
});
