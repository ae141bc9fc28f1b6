/*
 * Turns the messages and proposals of one thread into a windowed timeline, and puts whatever has
 * no row there below it: remaining proposals, the offer to continue, and the failure. The thread
 * comes in as a prop, while actions go out through the chat store or `sending.submit`, so the
 * results return as a new thread. Rows and the lower list share one set of proposal handlers, so a
 * proposal behaves the same in both places. The thread must have at least one message, because the
 * last one is read for the announcement.
 */
import { useMemo, useRef } from 'react';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { Announcement } from '#ui/status/Announcement.tsx';
import { awaitsMomentContent } from '../../proposals/momentDraft.ts';
import { ProposalList } from '../../proposals/ProposalList.tsx';
import { answerDisplayText } from '../../references/displayText.ts';
import { useChatStore } from '../chatStore.ts';
import { isOpenProposal } from '../records.ts';
import { useThreadActivity } from '../threadActivity.ts';
import { type ChatMessageView, type ChatThread, isAnswering } from '../threads/thread.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { MessageBubble } from './MessageBubble.tsx';
import { ThreadFailure } from './ThreadFailure.tsx';
import {
  type ChatTimelineEntry,
  needsTimeSeparator,
  profileChatTimeline,
  withoutRefusalMessages,
} from './timeline.ts';
import { useLinkedMessage } from './useLinkedMessage.ts';

/** Offers to continue a stopped answer, or to resend a question that the service hasn't received. */
function StoppedTurnNotice({ onContinue }: { onContinue: () => unknown }) {
  const { t } = useTranslation();
  return (
    <output className="flex items-center gap-2 text-sm text-muted">
      {t('ui2.threadView.turn.stopped')}
      <span aria-hidden>·</span>
      <Button variant="link" size="sm" className="text-sm" onClick={() => void onContinue()}>
        {t('ui2.threadView.turn.continue')}
      </Button>
    </output>
  );
}

/** Lets screen readers read an answer aloud when it is complete. */
function AnswerAnnouncement({ message }: { message: ChatMessageView }) {
  // The memo depends on the identity of the message, so an update has to replace the message
  // object. A change inside the same object would not be announced.
  const text = useMemo(() => {
    // `pending` is undefined for answers that were loaded with the thread.
    const isNew = message.pending === false && !message.status;
    // Running answers, loaded answers and answers with a status yield an empty text here, so the
    // announcement gets its words only once a new answer is complete.
    const shown = isNew ? answerDisplayText(message.text, 'uncited') : '';
    return markdownPlainText(shown);
  }, [message]);
  return <Announcement text={text} />;
}

interface ConversationProps {
  workspace: ChatWorkspace;
  thread: ChatThread;
  messageId: string;
  stopFollowing: () => void;
}

/**
 * Messages and proposals share one list, so their ids must not collide.
 */
const keyOf = (row: ChatTimelineEntry): string =>
  row.kind === 'message' ? row.message.id : row.proposal.proposal_id;

/** Estimates the height of a row in pixels from the length of its text. */
const expectedHeight = (row: ChatTimelineEntry): number =>
  row.kind === 'message' ? 72 + Math.ceil(row.message.text.length / 80) * 26 : 80;

/**
 * Reads the store at the time of the call, so handlers get the current actions without subscribing
 * this component to the store.
 */
const chat = useChatStore.getState;

/** Shows the messages of a thread, the proposals of the assistant, and how the last turn ended. */
export function Conversation({ workspace, thread, messageId, stopFollowing }: ConversationProps) {
  const { t } = useTranslation();
  const { place, sending } = workspace;
  const { key, messages, proposals, turn } = thread;
  const answering = isAnswering(thread);
  // Stays undefined while a running turn answers an ordinary question, because such a turn has no
  // proposal id.
  const resolvingId = turn?.state === 'running' ? turn.proposalId : undefined;
  const stoppedTurn = turn?.state === 'stopped' ? turn : undefined;
  const inThread = place.kind === 'thread';
  const exporting = useThreadActivity((now) => key in now.exporting);
  const timeline = useMemo(
    () => withoutRefusalMessages(profileChatTimeline(messages, proposals, resolvingId), proposals),
    [messages, proposals, resolvingId],
  );
  // Holds the proposal objects themselves, not their ids. The filter below compares by identity,
  // so the timeline has to pass on the same objects that are in `proposals`, or a proposal would
  // appear twice.
  const shownInTimeline = new Set(
    timeline.flatMap((row) => (row.kind === 'proposal' ? [row.proposal] : [])),
  );
  const list = useRef<ListHandle>(null);
  const highlighted = useLinkedMessage({ messageId, thread, timeline, list, stopFollowing });

  // Spread into the list of each proposal row and into the list below the timeline. `history` is
  // left out because it differs for each row.
  const proposalList = {
    disabled: answering,
    savingThread: exporting,
    resolvingId,
    discarding: turn?.state === 'running' && turn.discards,
    thread: inThread,
    failure: thread.proposalError,
    // The focus moves only after the store has finished resolving. If that rejects, the composer
    // is not focused.
    async onResolve(...resolution: Parameters<ReturnType<typeof chat>['resolveProposal']>) {
      await chat().resolveProposal(...resolution);
      if (inThread) focusComposer();
    },
    onDismissFailure: () => chat().dismissProposalError(),
    // Clears the old error first, then sends a new question that names the action, as if the user
    // had asked for it again.
    onReprompt(action: string) {
      chat().dismissProposalError();
      void sending.submit(t('ui2.threadView.proposal.retryPrompt', { action }));
    },
  };

  /** The assistant proposes a new note whose content is missing, so ask the user for the content. */
  const asksForContent = !answering && awaitsMomentContent(proposals);
  // Also the index that marks the newest row. It would be -1 for an empty thread, and
  // `messages[last]` below would then be undefined despite its assertion.
  const last = messages.length - 1;
  // Don't offer to resend a question during the stop request, because the service may have received the question.
  const mayResend = turn !== undefined && !thread.stopping;
  // A failure suppresses this offer, because ThreadFailure is rendered right below it. A stopped
  // turn is continued with `continueStopped`; any other leftover turn is resent with `retryAsk`.
  const canContinue = !answering && !thread.failure && (stoppedTurn || mayResend);

  function row(entry: ChatTimelineEntry) {
    if (entry.kind === 'proposal')
      return (
        <div className="vl-chat-row">
          <ProposalList
            history={entry.proposal.proposal_id === resolvingId || !isOpenProposal(entry.proposal)}
            proposals={[entry.proposal]}
            {...proposalList}
          />
        </div>
      );
    const { message, messageIndex: index } = entry;
    // Only the newest message can carry the request for content, and only if the assistant wrote
    // it.
    const asks = asksForContent && index === last && message.role === 'assistant';
    // While an answer is running, the last two messages count as new: of six messages, those with
    // index 4 and 5. The first message has no predecessor, so its window starts one second before
    // its own time, and the window of the last message has no end. A stopped message shows a plain
    // note unless it is the last one and the turn is still stopped, since the notice below the
    // list then says the same with a link.
    return (
      <div
        className="vl-chat-row"
        data-profile-chat-message-id={message.id}
        data-highlighted={message.id === highlighted || undefined}
        data-new={(answering && index >= last - 1) || undefined}
      >
        {needsTimeSeparator(messages, index) && (
          <p className="mb-5 text-center text-xs text-faint tabular-nums">
            {formatShortDateTime(message.at)}
          </p>
        )}
        <MessageBubble
          message={message}
          thread={inThread}
          projectId={thread.projectId}
          // Messages have the time of the service, whose clock may be slightly ahead of this device.
          from={(messages[index - 1] ?? message).at - 1000}
          to={messages[index + 1]?.at ?? Infinity}
        />
        {asks && <p className="mt-3 text-base">{t('proposalPreview.moment.askContent')}</p>}
        {message.status === 'stopped' && (index < last || !stoppedTurn) && (
          <p className="mt-2 text-sm text-muted">{t('ui2.threadView.turn.stopped')}</p>
        )}
      </div>
    );
  }

  return (
    <>
      <AnswerAnnouncement message={messages[last]!} />
      <AutoWindowedList
        handleRef={list}
        items={timeline}
        itemKey={keyOf}
        renderItem={row}
        expectedHeight={expectedHeight}
        overscan={4}
      />
      <div className="grid gap-4 empty:hidden">
        <ProposalList
          proposals={proposals.filter((proposal) => !shownInTimeline.has(proposal))}
          {...proposalList}
        />
        {canContinue && (
          <StoppedTurnNotice onContinue={stoppedTurn ? chat().continueStopped : chat().retryAsk} />
        )}
        <ThreadFailure thread={thread} />
      </div>
    </>
  );
}
