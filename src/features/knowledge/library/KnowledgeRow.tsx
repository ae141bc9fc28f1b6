import { Link } from 'react-router';
import type { Moment } from '#records/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { formatDate } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FolderInputIcon } from '#ui/icons/icons.ts';
import { KnowledgeMomentGlyph } from './KnowledgeMomentGlyph.tsx';
import { SummaryExcerpt } from './SummaryExcerpt.tsx';

interface KnowledgeRowProps {
  moment: Moment;
  onOrganize: () => void;
}

export function KnowledgeRow({ moment, onOrganize }: KnowledgeRowProps) {
  const { t } = useTranslation();
  const { id, type, summary, knowledge } = moment;
  const title = moment.title || t('detail.untitled');
  const time = moment.occurred_at ?? moment.created_at;
  const organize = t('knowledge.organizeNamed', { name: title });
  return (
    <li className="flex items-start gap-3 py-3 pr-2 pl-4">
      <KnowledgeMomentGlyph type={type} />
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
