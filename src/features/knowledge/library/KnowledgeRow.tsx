/*
 * Shows one knowledge entry as a list item: an icon for its type, a link to the moment in the
 * timeline and a button that asks the parent to organize it. The link contains the title, a short
 * excerpt of the summary and a line with type, date and folder. The folder name comes from the
 * moment itself, so after a folder is renamed the entries must be loaded again.
 */
import Markdown from 'react-markdown';
import { Link } from 'react-router';
import { truncate } from '#base/truncate.ts';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment, MomentType } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  FileIcon,
  FileTextIcon,
  FolderInputIcon,
  type IconComponent,
  ImageIcon,
  MicIcon,
} from '#ui/icons/icons.ts';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';

/**
 * Types without an entry, such as link or feed, get FileIcon in KindIcon.
 */
const icons: Partial<Record<MomentType, IconComponent>> = {
  conversation: MicIcon,
  image: ImageIcon,
  note: FileTextIcon,
  reflection: FileTextIcon,
};

function KindIcon({ type }: { type: MomentType }) {
  const Icon = icons[type] ?? FileIcon;
  return <Icon size={17} className="mt-0.5 shrink-0 text-muted" aria-hidden />;
}

/**
 * Other elements are unwrapped, so "## Tides" becomes the bare text "Tides". Links must stay out,
 * because the excerpt sits inside the row's own link and HTML forbids nested links.
 */
const elements = ['p', 'strong', 'em', 'code', 'br'];

/** The number of characters that are parsed. This is more than fits into the two visible lines. */
const maxParsed = 1000;

/** Shows the beginning of a summary without headings, links and images. */
const SummaryExcerpt = ({ markdown }: { markdown: string }) => (
  <div className="line-clamp-2 text-muted wrap-anywhere">
    <Markdown remarkPlugins={markdownPlugins} allowedElements={elements} unwrapDisallowed skipHtml>
      {truncate(markdown, maxParsed)}
    </Markdown>
  </div>
);

interface KnowledgeRowProps {
  moment: Moment;
  onOrganize: () => void;
}

export function KnowledgeRow({ moment, onOrganize }: KnowledgeRowProps) {
  const { t } = useTranslation();
  const { id, type, summary, knowledge } = moment;
  // An empty title also falls back to the text for untitled moments, which ?? would not do.
  const title = moment.title || t('detail.untitled');
  // The time of the event wins over the time of the record. If both are missing, the row shows no
  // date.
  const time = moment.occurred_at ?? moment.created_at;
  // Names the entry, so that a screen reader can tell the equal-looking buttons of the rows apart.
  // The visible tooltip stays short.
  const organize = t('knowledge.organizeNamed', { name: title });
  return (
    <li className="flex items-start gap-3 py-3 pr-2 pl-4">
      <KindIcon type={type} />
      <Link to={`${appRoutes.timeline}?id=${id}`} className="group grid min-w-0 flex-1 gap-1">
        <span className="font-medium wrap-anywhere group-hover:underline">{title}</span>
        {summary && <SummaryExcerpt markdown={summary} />}
        <span className="flex flex-wrap gap-x-3 text-xs text-muted">
          <span>{t(`moment.type.${type}`)}</span>
          {time && <time dateTime={time}>{formatDate(time)}</time>}
          <span>{knowledge?.folder_name ?? t('knowledge.noFolder')}</span>
        </span>
      </Link>
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={organize}
        tooltip={t('knowledge.organize')}
        onClick={onOrganize}
      >
        <FolderInputIcon size={16} />
      </Button>
    </li>
  );
}
