/*
 * Works out whether the assistant and the gift dock are hidden on the current page, and what they
 * have to be lifted for. Both stay mounted and get the decision as `hidden`. It depends on the
 * page, the host, the recorder and the measures that the frame passes in.
 */
import { useLocation } from 'react-router';
import { buildConfig } from '#base/buildConfig.ts';
import { AssistantPanel } from '#features/assistant/panel/AssistantPanel.tsx';
import { GrowthGiftDock } from '#features/growth/GrowthGiftDock.tsx';
import { isMomentReadyAsReference } from '#features/moments/momentReference.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { HOME_SPLIT_MIN_WIDTH } from '#features/recording/liveSessionVisibility.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { momentInView } from '#routing/momentInView.ts';
import { appRoutes } from '#routing/paths.ts';
import { tabPaths } from './backTargets.ts';
import { useFramedPage } from './useFramedPage.ts';

interface PageDocksProps {
  tabsShown: boolean;
  keyboardOpen: boolean;
  /** The element beside the page in which the assistant can be shown. */
  drawer: HTMLElement | null;
  availableWidth: number;
}

/** Shows the assistant and the link to the rewards, which float over the pages of the classic frame. */
export function PageDocks({ tabsShown, keyboardOpen, drawer, availableWidth }: PageDocksProps) {
  const { search } = useLocation();
  const { path, page, tabletOrWider, isChat } = useFramedPage();
  const detail = useMomentStore(({ currentDetail }) => currentDetail);
  const recording = useRecorderStore(isRecordingUnderWay);

  // The store may hold the detail of a moment other than the one in view, so the assistant gets a
  // moment as context only if the ids match.
  const shownDetail = detail?.moment.id === momentInView(path, search) ? detail : undefined;
  // The bound is inclusive: at exactly `HOME_SPLIT_MIN_WIDTH`, the record page already hides the
  // assistant.
  const hasOwnChat = path === appRoutes.record && availableWidth >= HOME_SPLIT_MIN_WIDTH;
  const onPhone = !tabletOrWider;
  const atConference = page?.frame === 'conference';
  // On a phone, visible tabs hide the assistant, while on wider screens they only lift it.
  const hidesAssistant =
    (tabsShown && onPhone) || atConference || page?.without?.includes('assistant') || hasOwnChat;

  // The hook comes first in this condition, because `&&` could otherwise skip it in some renders.
  const inBrowser = !useIsMiniProgram() && buildConfig.target !== 'shell';
  // On a phone, the gift needs all of this at once: visible tabs, a path that is itself a tab, a
  // closed keyboard and no recording under way.
  const phoneIsBusy =
    onPhone && (!tabsShown || !tabPaths.includes(path) || keyboardOpen || recording);
  const hidesGift = inBrowser || atConference || path === appRoutes.growth || phoneIsBusy;
  return (
    <>
      <AssistantPanel
        hidden={hidesAssistant}
        liftedForTabs={tabsShown}
        momentContext={
          shownDetail && isMomentReadyAsReference(shownDetail) ? shownDetail.moment : undefined
        }
        container={drawer}
        availableWidth={availableWidth}
      />
      <GrowthGiftDock
        hidden={hidesGift}
        liftedForTabs={tabsShown}
        liftedForComposer={isChat}
        rememberDismiss={tabletOrWider}
      />
    </>
  );
}
