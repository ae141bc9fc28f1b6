import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { CaptureBlock } from './CaptureBlock.tsx';
import { useGreeting } from './useGreeting.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

/** The record page in the workspace frame, whose sidebar links to everything else. */
export function WorkspaceHome({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  const greeting = useGreeting(home);
  useEffect(() => {
    // Move toasts down, so that they don't cover the button that saves a note.
    const { style } = document.documentElement;
    style.setProperty('--vl-ui2-toast-bottom', '20px');
    return () => void style.removeProperty('--vl-ui2-toast-bottom');
  }, []);
  return (
    // Keep the buttons below a note in view while the user writes the note, and above a toast that stays.
    <PageFrame width="wide" bodyClassName="scroll-pb-[calc(2rem+var(--vl-toast-height,6rem))]">
      <PageHeader title={t('ui2.shell.workspace.record')} />
      {/* Use a fixed distance from the top, because centered content would move when a note opens. */}
      <div className="mx-auto w-full max-w-3xl pt-[4dvh] md:pt-[14dvh] pb-8">
        <CaptureBlock
          home={home}
          notePlaceholder={t('ui2.shellPages.home.quickNote')}
          heading={
            <div className="my-3 grid justify-items-center gap-2 text-center">
              <AudioLinesIcon size={30} strokeWidth={1.5} className="text-muted" />
              <p className="text-sm text-muted">{greeting}</p>
              <h2 className="text-2xl font-semibold">{t('ui2.shell.workspace.recordTitle')}</h2>
            </div>
          }
        />
      </div>
    </PageFrame>
  );
}
