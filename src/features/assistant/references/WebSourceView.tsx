/*
 * Shows a cited web page from the text stored in its reference, without loading anything. The
 * heading, the site name and the text each cope with missing data, and the link out appears only
 * if the address passes the HTTP check.
 */
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { useTranslation } from '#texts/texts.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import type { ProfileChatReference } from '../chat/records.ts';

/** What a web page says, and the way to it. */
export function WebSourceView({ reference }: { reference: ProfileChatReference }) {
  const { t } = useTranslation();
  // `url` falls back to an empty string so that the check below always receives a string.
  const { title, site_name, url = '', content } = reference;
  // An empty title counts as missing here. The same heading also labels the rendered Markdown.
  const heading = title || site_name || t('chat.referenceSource.open_web');
  return (
    <section className="min-h-0 min-w-0 flex-1 overflow-y-auto px-5 pt-4 pb-5">
      <header className="flex items-start gap-3">
        <h3 className="min-w-0 flex-1 font-semibold wrap-anywhere">{heading}</h3>
        {/* The address comes from outside: one that runs a script is no web page. */}
        {isHttpUrl(url) && (
          <a
            href={url}
            target="_blank"
            rel="noreferrer"
            className="vl-reach flex shrink-0 items-center gap-1 text-accent hover:underline"
          >
            {t('suggestions.viewEvidence')}
            <ArrowUpRightIcon size={14} />
          </a>
        )}
      </header>
      {site_name && <p className="text-xs text-muted">{site_name}</p>}
      {content && (
        <MarkdownView markdown={content} label={heading} className="vl-u2-md--small mt-3" />
      )}
    </section>
  );
}
