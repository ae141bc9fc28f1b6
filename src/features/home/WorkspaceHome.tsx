import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTranslation } from '#texts/texts.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { CaptureBlock } from './CaptureBlock.tsx';
import { greetingFor } from './greeting.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

/** The recording home within the workspace, whose sidebar holds everything else. */
export function WorkspaceHome({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  return (
    <PageFrame width="wide" bodyClassName="grid grid-cols-1 content-center-safe">
      <PageHeader title={t('ui2.shell.workspace.record')} />
      <div className="mx-auto w-full max-w-3xl py-8">
        <CaptureBlock
          home={home}
          collapsible
          heading={
            <div className="my-3 grid justify-items-center gap-2 text-center">
              <span className="grid size-12 place-items-center rounded-full bg-accent-soft text-accent">
                <AudioLinesIcon size={22} />
              </span>
              <p className="text-sm text-muted">{greetingFor(getUserDisplayName(home.user))}</p>
              <h2 className="text-2xl font-semibold">{t('ui2.shell.workspace.recordTitle')}</h2>
            </div>
          }
        />
      </div>
    </PageFrame>
  );
}
