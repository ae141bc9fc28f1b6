/*
 * Renders one announcement as a card whose header is a button that folds the text in and out. The
 * parent decides whether the card is open, while the card itself asks the store to mark the
 * announcement as read. The text goes through a Markdown plugin that drops HTML and images, and
 * the action link appears only if its address passes actionLink.
 */
import { useId } from 'react';
import { formatDateTime } from '#i18n/dates.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { AlertIcon, ExternalLinkIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { replaceChildren, type TreeNode } from '#ui/markdown/tree.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useAnnouncementStore } from './announcementStore.ts';

/**
 * Node types that plainTextPlugin replaces with nothing. Nodes of other types stay in the tree.
 */
const leftOut = ['html', 'image'];

/** Removes HTML and images from Markdown. */
const plainTextPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (child) => (leftOut.includes(child.type) ? [] : [child]));

/** Returns the link of an announcement, or undefined if its address isn't a valid HTTPS URL. */
function actionLink(address = ''): string | undefined {
  try {
    // Without a base address, the constructor throws for relative or malformed addresses, and also
    // for the default used when there is no address. The catch block turns that into undefined.
    const { protocol, href } = new URL(address);
    return protocol === 'https:' ? href : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Created once outside the component, so MarkdownView gets the same array at each render.
 */
const bodyPlugins = [plainTextPlugin];

interface AnnouncementCardProps {
  item: AnnouncementRecord;
  open: boolean;
  onToggle: () => void;
}

/** Shows an announcement. A click opens its text and marks it as read. */
export function AnnouncementCard({ item, open, onToggle }: AnnouncementCardProps) {
  const { t } = useTranslation();
  // Ties the button's `aria-controls` to the text. The id must differ between cards, because a
  // page shows several of them.
  const bodyId = useId();
  const { save } = useSaving();
  const markRead = useAnnouncementStore((store) => store.markRead);
  // If this is undefined, the open card has no action button, even if the announcement has a label
  // for one.
  const link = actionLink(item.action_url);
  // The `dateTime` attribute keeps the time in its original form for machines, while the reader
  // sees it formatted within a translated sentence.
  const time = (at: string, key: TextKey) => (
    <time dateTime={at}>{t(key, { date: formatDateTime(at) })}</time>
  );
  // Runs on closing too. That is harmless, because markRead returns without a request if the
  // announcement is already read. If marking failed before, the next click tries again.
  function toggle(): void {
    // Comes first, so that the card opens without waiting for the request.
    onToggle();
    void save(() => markRead(item.announcement_id), t('announcements.markReadFailed'));
  }
  return (
    <article className={cn('vl-card', !item.read && 'border-accent')}>
      <button
        type="button"
        aria-expanded={open}
        aria-controls={bodyId}
        className="flex w-full items-start gap-3 rounded-lg p-4 text-start text-sm -outline-offset-2"
        onClick={toggle}
      >
        <span
          aria-hidden
          className={cn('mt-2 size-2 shrink-0 rounded-full', item.read ? 'bg-track' : 'bg-accent')}
        />
        <span className="grid min-w-0 flex-1 gap-1">
          <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
            <span className="text-base font-medium wrap-anywhere">{item.title}</span>
            {item.priority === 'high' && (
              <span className="flex items-center gap-1 rounded-full bg-warn/10 px-2 py-0.5 text-xs">
                <AlertIcon size={12} aria-hidden className="text-warn" />
                {t('announcements.highPriority')}
              </span>
            )}
            {!item.read && <span className="sr-only">{t('announcements.unreadLabel')}</span>}
          </span>
          {item.summary && <span className="text-muted">{item.summary}</span>}
          <span className="flex flex-wrap gap-x-3 text-xs text-muted">
            {time(item.published_at, 'announcements.publishedAt')}
            {item.expires_at && time(item.expires_at, 'announcements.expiresAt')}
          </span>
        </span>
        <DisclosureIcon open={open} size={16} className="mt-1 shrink-0 text-muted" />
      </button>
      {open && (
        <div id={bodyId} className="grid justify-items-start gap-4 px-4 pt-1 pb-4 pl-9">
          <MarkdownView label={item.title} markdown={item.body} furtherPlugins={bodyPlugins} />
          {link && (
            <Button asChild>
              <a href={link} target="_blank" rel="noreferrer">
                {item.action_label ?? t('announcements.openAction')}
                <ExternalLinkIcon size={15} aria-hidden />
              </a>
            </Button>
          )}
        </div>
      )}
    </article>
  );
}
