/*
 * Renders one chat message: the quoted transcript line if there is one, the text, and the outside
 * sources of a finished answer. Questions are shown as plain text, answers as Markdown. The bubble
 * is memoized on its props, so a changed message has to arrive as a new object to be drawn again.
 */
import { memo } from 'react';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { StreamingDots } from '#ui/status/StreamingDots.tsx';
import type {
  ConferenceChatKnowledgeSourceRecord,
  ConferenceChatSourceRecord,
} from './client/records.ts';
import type { ConferenceChatMessage } from './conversation.ts';
import { QuotedLine } from './QuotedLine.tsx';

interface ConferenceChatSourcesProps {
  sources: readonly ConferenceChatSourceRecord[];
  /** Names of the speakers, by speaker id. */
  speakerNames: ReadonlyMap<string, string>;
}

/** Whether a source is something that a speaker has said outside this session. */
const isSpeakerHistory = (
  source: ConferenceChatSourceRecord,
): source is ConferenceChatKnowledgeSourceRecord =>
  source.kind === 'knowledge' && source.source === 'speaker_history';

/** Lists the sources of an answer that aren't from the session. */
function ConferenceChatSources({ sources, speakerNames }: ConferenceChatSourcesProps) {
  const { t } = useTranslation();
  // Filtering comes first so that the heading counts what is listed: of three sources with one
  // from a speaker's history, the heading gets 1.
  const shown = sources.filter(isSpeakerHistory);
  if (shown.length === 0) return null;
  return (
    <section aria-label={t('conference.chat.sources')} className="vl-conference-sources">
      <h3>{t('conference.chat.sourcesCount', { n: shown.length })}</h3>
      <ol>
        {shown.map((source, index) => {
          const { url, excerpt, published_at, speaker_authority_id = '' } = source;
          // An empty title gets the substitute too, which ?? would not do.
          const title = source.title || t('conference.chat.untitledSource');
          // An unknown speaker gives undefined here. Empty parts are dropped before joining, so no
          // separator is left dangling beside a lone name or date.
          const origin = [speakerNames.get(speaker_authority_id), formatDate(published_at)];
          const originText = origin.filter(Boolean).join(' · ');
          // Only an address that passes isHttpUrl becomes a link; otherwise the title is bold
          // text. The check has to come before new URL, which throws on text that it can't parse.
          return (
            <li key={index}>
              {url && isHttpUrl(url) ? (
                <a href={new URL(url).href} target="_blank" rel="noopener noreferrer">
                  {title}
                </a>
              ) : (
                <b>{title}</b>
              )}
              {originText && <small>{originText}</small>}
              {excerpt && <p>{excerpt}</p>}
            </li>
          );
        })}
      </ol>
    </section>
  );
}

interface ConferenceChatBubbleProps {
  message: ConferenceChatMessage;
  speakerNames: ReadonlyMap<string, string>;
}

/** Renders a question or an answer. */
export const ConferenceChatBubble = memo(({ message, speakerNames }: ConferenceChatBubbleProps) => {
  const { t } = useTranslation();
  const { role, content, transcript, sources, pending, failed } = message;
  // React would write a false value out as data-failed="false", so undefined is used to leave the
  // attribute off and let selectors test for its presence.
  return (
    <article data-role={role} data-failed={failed || undefined} className="vl-conference-message">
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
