import { openChannel } from '#base/openChannel.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/** A question that the service has received, and the place in which this device has stored it as a draft. */
interface SentQuestion {
  text: string;
  place: string;
}

const otherWindows = openChannel('vorlane-sent-questions');

/** Tells the user's other windows about a question, because they may show it as a draft. */
export const announceSent = (question: SentQuestion): void =>
  otherWindows?.postMessage({ userId: currentUserId(), question });

/** Calls the listener when the user has sent a question in another window. */
export const onSentElsewhere = (
  listener: (question: SentQuestion) => void,
  signal: AbortSignal,
): void =>
  otherWindows?.addEventListener(
    'message',
    ({ data: { userId, question } }) => {
      if (userId === currentUserId()) listener(question);
    },
    { signal },
  );
