import { memo } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { StreamingDots } from '#ui/status/StreamingDots.tsx';
import { ConferenceChatSources } from './ConferenceChatSources.tsx';
import type { ConferenceChatMessage } from './conversation.ts';
import { QuotedLine } from './QuotedLine.tsx';

interface ConferenceChatBubbleProps {
  message: ConferenceChatMessage;
  speakerNames: ReadonlyMap<string, string>;
}

/** A question or an answer. */
export const ConferenceChatBubble = memo(({ message, speakerNames }: ConferenceChatBubbleProps) => {
  const { t } = useTranslation();
  const { role, content, transcript, sources, pending, failed } = message;
  return (
    <article
      data-role={role}
      data-failed={failed || undefined}
      aria-busy={pending || undefined}
      className="vl-conference-message"
    >
      {transcript && (
        <span className="vl-conference-quote">
          <QuotedLine quote={transcript} />
        </span>
      )}
      {role === 'user' && <p>{content}</p>}
      {role === 'assistant' && content && (
        <MarkdownView label={t('conference.chat.title')} markdown={content} />
      )}
      {pending && <StreamingDots label={t('common.loading')} />}
      {role === 'assistant' && !pending && (
        <ConferenceChatSources sources={sources} speakerNames={speakerNames} />
      )}
    </article>
  );
});
