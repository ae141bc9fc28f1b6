import { Fragment } from 'react';
import { Link } from 'react-router';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { ChevronRightIcon, CloudIcon, HardDriveIcon, SettingsIcon } from '#ui/icons/icons.ts';
import type { ReviewedFile } from '../records.ts';
import { FileText } from './FileText.tsx';
import { useProjectFile } from './useProjectFile.ts';

interface FileReviewProps {
  item: ReviewedFile;
  /** Called when the user follows a link to the project's page. */
  onLeave?: () => void;
}

/** Shows a file of a project, from the cloud or from the folder on this computer. */
export function FileReview({ item, onLeave }: FileReviewProps) {
  const { t } = useTranslation();
  const { projectId, path, source } = item;
  const { binding, isThere, file } = useProjectFile(item);
  const inCloud = source === 'cloud';
  const root = inCloud
    ? t('projects.cloud.tabCloud')
    : (binding?.folderName ?? t('projects.files.root'));
  const SourceIcon = inCloud ? CloudIcon : HardDriveIcon;
  const parts = path.split('/').filter(Boolean);
  const settings = t('projects.tree.settings');
  return (
    <div className="flex min-w-0 flex-col gap-4">
      <div className="flex items-start gap-2 text-xs text-muted">
        <nav aria-label={path} className="min-w-0 flex-1 self-center">
          <ol className="flex flex-wrap items-center gap-1">
            <li className="flex items-center gap-1.5">
              <SourceIcon size={14} className="shrink-0" />
              {projectId ? (
                <Link
                  to={`${appRoutes.project(projectId, 'files')}?source=${source}`}
                  className="vl-reach rounded-sm transition-colors hover:text-ink"
                  onClick={onLeave}
                >
                  {root}
                </Link>
              ) : (
                root
              )}
            </li>
            {parts.map((part, index) => {
              const isLast = index === parts.length - 1;
              return (
                <Fragment key={parts.slice(0, index + 1).join('/')}>
                  <ChevronRightIcon size={12} className="shrink-0 text-faint" aria-hidden />
                  <li
                    aria-current={isLast ? 'page' : undefined}
                    className={isLast ? 'font-medium wrap-anywhere text-ink' : 'wrap-anywhere'}
                  >
                    {stripBidiMarks(part)}
                  </li>
                </Fragment>
              );
            })}
            {file.value?.extracted && (
              <li>
                <Badge>{t('projects.files.extracted')}</Badge>
              </li>
            )}
          </ol>
        </nav>
        {projectId && (
          <Button asChild variant="ghost" size="icon-sm" tooltip={settings}>
            <Link
              to={appRoutes.project(projectId, 'settings')}
              aria-label={settings}
              onClick={onLeave}
            >
              <SettingsIcon size={16} />
            </Link>
          </Button>
        )}
      </div>
      {isThere ? (
        <FileText path={path} file={file} />
      ) : (
        <p className="text-sm text-muted">{t('projects.files.failures.project_not_bound')}</p>
      )}
    </div>
  );
}
