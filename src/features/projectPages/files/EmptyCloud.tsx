/*
 * Renders the placeholder for a project without cloud files and offers the next step that fits the
 * host. In a browser that is a link to the desktop app's download page; in the desktop app it is
 * the local folder section, but only while the project isn't bound to a folder.
 */
import { Link } from 'react-router';
import type { ProjectRecord } from '#features/projects/records.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CloudIcon } from '#ui/icons/icons.ts';
import { LocalFolder } from '../overview/LocalFolder.tsx';

interface EmptyCloudProps {
  project: ProjectRecord;
  /**
   * Handed on to `LocalFolder`, so it is used only in the desktop app.
   */
  reload: () => Promise<void>;
  isBound: boolean;
}

/** Says how files come into the cloud. */
export function EmptyCloud({ project, reload, isBound }: EmptyCloudProps) {
  const { t } = useTranslation();
  return (
    <>
      <EmptyState
        icon={CloudIcon}
        title={t('projects.cloud.empty')}
        hint={t('projects.cloud.emptyHint')}
        action={
          !isDesktopHost() && (
            <Button asChild variant="secondary" size="sm">
              <Link to={appRoutes.download}>{t('projects.polish.downloadDesktop')}</Link>
            </Button>
          )
        }
      />
      {isDesktopHost() && !isBound && <LocalFolder project={project} reload={reload} />}
    </>
  );
}
