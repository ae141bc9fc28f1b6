import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { Loaded } from '#ui/status/useLoaded.ts';
import { ProjectFilePreview } from './ProjectFilePreview.tsx';
import { type FileContent, fileFailureKey } from './readProjectFile.ts';

interface FileTextProps {
  path: string;
  file: Loaded<FileContent>;
}

/** Shows the part of a file that has been loaded, and a button to load more. */
export function FileText({ path, file }: FileTextProps) {
  const { t } = useTranslation();
  return (
    <LoadedView
      loaded={file}
      variant="inline"
      message={t(fileFailureKey(file.error))}
      placeholder={<Skeleton className="h-40" />}
    >
      {(content) => (
        <>
          <ProjectFilePreview path={path} content={content} />
          {content.nextOffset >= 0 && file.error === undefined && (
            <Button
              variant="secondary"
              size="sm"
              className="self-start"
              loading={file.loading}
              onClick={() => void file.reload()}
            >
              {t('projects.files.more')}
            </Button>
          )}
        </>
      )}
    </LoadedView>
  );
}
