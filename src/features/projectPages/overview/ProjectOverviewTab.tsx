/*
 * Lays out the overview of a project from its record: the description, figures about members,
 * recordings and files, and the section about computers. It holds no state of its own. LocalFolder
 * gets reload because it loads the project again after a change, while ProjectDevices patches the
 * project itself.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { formatBytes } from '#i18n/formatBytes.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { LocalFolder } from './LocalFolder.tsx';
import { ProjectDevices } from './ProjectDevices.tsx';

/** Shows the project's description, its size, and the computers that have its files. */
export function ProjectOverviewTab({ project, reload }: ProjectTabProps) {
  const { t } = useTranslation();
  const { description, usage, bound_devices, snapshot_revision } = project;
  // Tells "no folder yet" from "a folder without files". With no devices, 0 files and no
  // updated_at, the figure is left empty and the caption says so. Once updated_at is set, the same
  // 0 is shown as a number with its size.
  const hasFolder = bound_devices.length > 0 || usage.file_count > 0 || usage.updated_at;
  // The archive follows the same idea: at snapshot_revision 0 there is no figure, only a caption.
  // From 1 on, the number of files and their size are shown.
  return (
    <>
      <PageSection title={t('projects.overview.about')}>
        {description ? (
          <p className="text-sm wrap-anywhere whitespace-pre-line">{description}</p>
        ) : (
          <p className="text-sm text-faint">{t('projects.overview.noDescription')}</p>
        )}
      </PageSection>
      <PageSection className="max-sm:[&_dl]:grid-cols-2">
        <StatList>
          <Stat label={t('projects.overview.members')} value={project.member_count} />
          <Stat label={t('projects.overview.meetings')} value={project.linked_moment_count} />
          <Stat
            label={t('projects.overview.localFiles')}
            value={hasFolder ? usage.file_count : undefined}
            unit={hasFolder ? formatBytes(usage.total_bytes) : t('projects.polish.unbound')}
          />
          <Stat
            label={t('projects.overview.archive')}
            value={snapshot_revision > 0 ? usage.snapshot_file_count : undefined}
            unit={
              snapshot_revision > 0
                ? formatBytes(usage.snapshot_bytes)
                : t('projects.polish.archiveCaption')
            }
          />
        </StatList>
        <p className="text-xs text-pretty text-muted">
          {t('projects.overview.usageHint')}
          {usage.updated_at &&
            ` ${t('projects.overview.usageUpdated', { date: formatDateTime(usage.updated_at) })}`}
        </p>
      </PageSection>
      <PageSection title={t('projects.overview.devices')}>
        <LocalFolder project={project} reload={reload} />
        <ProjectDevices project={project} />
      </PageSection>
    </>
  );
}
