/*
 * Renders the chat panel in its dock and ties the chat to one user. The chat comes from a hook in
 * the inner component, which the outer one remounts, while the open state and the quoted line come
 * from `session.assistant`, the same object whose `askAbout` the transcripts call.
 */
import { useEffect, useState } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';
import { ConferenceChatPanel } from '../assistant/ConferenceChatPanel.tsx';
import { useConferenceChat } from '../assistant/useConferenceChat.ts';
import { ConferenceAssistantDock } from '../tools/ConferenceAssistantDock.tsx';
import type { LoadedSession } from './useConferenceSession.ts';

function Assistant({ session }: { session: LoadedSession }) {
  const { slug, sessionId, assistant, detail, speakerNames } = session;
  const chat = useConferenceChat(slug, sessionId, assistant.clearQuote);
  return (
    <ConferenceAssistantDock open={assistant.open} onOpenChange={assistant.setOpen}>
      <ConferenceChatPanel
        chat={chat}
        sessionTitle={detail.session.title}
        speakerNames={speakerNames}
        selectedTranscript={assistant.quote}
        onClearTranscript={assistant.clearQuote}
        onClose={() => assistant.setOpen(false)}
      />
    </ConferenceAssistantDock>
  );
}

/**
 * Shows the assistant of a session, during the broadcast and afterwards. When the user signs out, a new `key` removes
 * their chat.
 */
export function SessionAssistant({ session }: { session: LoadedSession }) {
  const [visitor, setVisitor] = useState(0);
  // The effect returns what `onSessionReset` returns, so React runs that as the cleanup on
  // unmount. The updater form needs no `visitor` dependency, so one subscription is enough.
  useEffect(() => onSessionReset(() => setVisitor((last) => last + 1)), []);
  return <Assistant key={visitor} session={session} />;
}
