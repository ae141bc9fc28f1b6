/*
 * Renders what stands behind one reference of a chat answer. A web source with an address is drawn
 * from the fields stored in the reference itself, so nothing has to load. For other references,
 * the surrounding lines are loaded with names in the current language and handed to the timeline.
 * Until they arrive a skeleton is shown, and a message replaces it when loading ends without any
 * context. Both views place a heading and an optional link above the text.
 */
import { Link } from 'react-router';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import { appRoutes } from '#routing/paths.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { ContextTimeline } from './ContextTimeline.tsx';
import { loadSourceContext } from './loadSourceContext.ts';
import { referenceTitle } from './referenceTitle.ts';

/** Shows the cited text of a web page, with a link to the page. */
function WebSourceView({ reference }: { reference: ProfileChatReference }) {
  const { t } = useTranslation();
  // An absent `url` becomes an empty string, so the address check further down gets a string in
  // every case.
  const { title, site_name, url = '', content } = reference;
  // `||` also skips empty strings, so a page with a blank title is headed by its site name, and
  // without that by the translated name of the source kind.
  const heading = title || site_name || t('chat.referenceSource.open_web');
  return (
    <section className="min-h-0 min-w-0 flex-1 overflow-y-auto px-5 pt-4 pb-5">
      <header className="flex items-start gap-3">
        <h3 className="min-w-0 flex-1 font-semibold wrap-anywhere">{heading}</h3>
        {/* Check the address, because a `javascript:` address would run code in this page. */}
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

/**
 * `onNavigate` reaches only the link within the app. The link of a web source opens a new tab and
 * doesn't call it.
 */
interface SourceContextViewProps {
  reference: ProfileChatReference;
  /** Called when the user opens the source itself. */
  onNavigate: () => void;
}

/**
 * A web source without an address takes the second branch, because there is no page to link to.
 * Unless its anchor names a chat turn, the loader returns undefined for it and the view says that
 * the source is unavailable.
 */
export const SourceContextView = (props: SourceContextViewProps) =>
  props.reference.source === 'open_web' && props.reference.url ? (
    <WebSourceView reference={props.reference} />
  ) : (
    <RecordedSource {...props} />
  );

/** Shows the text around the cited part of a moment or chat, with a link to the source. */
function RecordedSource({ reference, onNavigate }: SourceContextViewProps) {
  const { t, language } = useTranslation();
  const user = useAuthStore((auth) => auth.user);
  // This name labels the user's own lines, so an empty display name is replaced by a translated
  // word.
  const userName = getUserDisplayName(user) || t('chat.referenceUser');
  // The string is built from the language and the user name because the labels passed to the
  // loader, which end up in the lines, are derived from these two.
  const { value: context, loading } = useLoaded(`${language} ${userName}`, () =>
    loadSourceContext(reference, {
      user: userName,
      assistant: t('chat.referenceAssistantContext'),
      speaker: t('chat.referenceSpeaker'),
      image: t('moment.type.image'),
      file: t('moment.type.file'),
    }),
  );
  // Without a path the header shows only the title.
  const path = profileReferencePath(reference);
  return (
    <section className="flex min-h-0 min-w-0 flex-1 flex-col" aria-busy={loading || undefined}>
      <header className="flex items-start gap-3 px-5 pt-4 pb-3">
        <h3 className="min-w-0 flex-1 font-semibold wrap-anywhere">
          {context?.title || referenceTitle(reference)}
        </h3>
        {path && (
          <Link
            to={path}
            state={{ returnTo: appRoutes.chat }}
            className="vl-reach flex shrink-0 items-center gap-1 text-accent hover:underline"
            onClick={onNavigate}
          >
            {t('suggestions.viewEvidence')}
            <ArrowUpRightIcon size={14} />
          </Link>
        )}
      </header>
      <div className="min-h-0 flex-1 overflow-y-auto px-5 pb-5">
        {context && <ContextTimeline lines={context.lines} avatarUrl={user?.avatar_url} />}
        {!context && loading && <Skeleton className="h-24" />}
        {!context && !loading && <p className="text-muted">{t('chat.referenceUnavailable')}</p>}
      </div>
    </section>
  );
}
