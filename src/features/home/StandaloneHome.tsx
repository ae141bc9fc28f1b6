import { useNavigate } from 'react-router';
import { buildConfig } from '#base/buildConfig.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { RecentMomentsSection } from '#features/moments/timeline/recent/RecentMomentsSection.tsx';
import { useMomentsSince } from '#features/moments/useMomentsSince.ts';
import { HOME_SPLIT_MIN_WIDTH } from '#features/recording/liveSessionVisibility.ts';
import { useHasSkinSlot } from '#features/skins/useHasSkinSlot.ts';
import { isMobileUserAgent } from '#hosts/visitorDevice.ts';
import { mondayOf } from '#i18n/isoDays.ts';
import { t } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { CaptureBlock } from './CaptureBlock.tsx';
import { cleanMetaTexts } from './cleanMetaTexts.ts';
import { todayLabel } from './greeting.ts';
import { HomeChatPanel } from './HomeChatPanel.tsx';
import { homeRecentMomentLimit, homeRecentMoments } from './homeRecentMoments.ts';
import { useGreeting } from './useGreeting.ts';
import type { RecordHomeModel } from './useRecordHome.ts';
import { useRoomOnFirstScreen } from './useRoomOnFirstScreen.ts';

// Load these sections separately, so that the record button appears first.
const HomeTodosCard = lazyPart(
  'home-todos',
  async () => (await import('#features/personal/todos/HomeTodosCard.tsx')).HomeTodosCard,
);
const WeeklyPanel = lazyPart(
  'home-week',
  async () => (await import('#features/profilePage/activity/WeeklyPanel.tsx')).WeeklyPanel,
);
/**
 * Receives the number of moments as a prop from the page, unlike the two sections above, which get
 * none.
 */
const ActivityHeatmapSection = lazyPart(
  'home-activity',
  async () =>
    (await import('#features/profilePage/activity/ActivityHeatmapSection.tsx'))
      .ActivityHeatmapSection,
);

/** Phones and tablets show no recent moments, because there is little room. */
const isHandheld = buildConfig.target === 'shell' || isMobileUserAgent(navigator.userAgent);

/** Shows the figure that some skins draw until a recording starts. Other skins show nothing here. */
function Companion({ home }: { home: RecordHomeModel }) {
  // The hook must run before the early return, because React needs the same hooks in the same
  // order on each render.
  const drawn = useHasSkinSlot('record.idle.companion');
  if (!drawn || home.recording) return null;
  // A busy permission guide counts as starting, too, so the figure reacts before the recording
  // itself begins.
  const state = home.starting || home.guide.busy ? 'starting' : 'idle';
  return (
    <div aria-hidden>
      <SkinSlot name="record.idle.companion" state={state} />
    </div>
  );
}

/** Shows as many recent moments as fit on the first screen. */
function RecentMoments() {
  const navigate = useNavigate();
  // Select the two values separately. One selector that returned both in a new object would need a
  // shallow comparison.
  const moments = useMomentStore((store) => store.moments);
  const summaryJobs = useMomentStore((store) => store.summaryJobs);
  // `measure` goes on the wrapper around the section, and `room` is turned into the number of
  // moments to show.
  const [measure, room] = useRoomOnFirstScreen();
  return (
    <div ref={measure}>
      <RecentMomentsSection
        moments={homeRecentMoments(moments, summaryJobs, homeRecentMomentLimit(room))}
        onViewAll={() => void navigate(appRoutes.timeline, { replace: true })}
      />
    </div>
  );
}

/** The start page in the classic frame, with the record button, todos and activity. */
export function StandaloneHome({ home }: { home: RecordHomeModel }) {
  const { AccountButton } = useFrameContext();
  // Selects only the length, so a change to a single moment doesn't render the whole page again.
  const momentCount = useMomentStore((store) => store.moments.length);
  // The measured element contains the chat panel as well. Opening the panel therefore doesn't
  // reduce `width`, which could otherwise make the panel appear and disappear in turn.
  const [measureHome, width] = useElementWidth();
  const greeting = useGreeting(home);
  // Counts from the Monday of the current week. As long as there is no list of moments, the count
  // is 0.
  const count = useMomentsSince(mondayOf(useToday()))?.length ?? 0;
  // With a count of 0, the second text is empty and gets dropped, so `week` is undefined and its
  // span isn't drawn. Keep the date first, because a dropped text moves the later ones forward.
  const [today, week] = cleanMetaTexts([
    todayLabel(),
    count > 0 ? t('record.weekCount', { n: count }) : '',
  ]);
  return (
    <div ref={measureHome} className="flex min-h-0 flex-1">
      <PageFrame className="min-w-0 flex-1" bodyClassName="grid grid-cols-1 content-start gap-6">
        <PageHeader
          leading={AccountButton && <AccountButton className="md:hidden" />}
          title={greeting}
          description={
            <>
              {today}
              {week && <span className="ml-3">{week}</span>}
            </>
          }
        />
        <CaptureBlock
          home={home}
          notePlaceholder={t('ui2.home.notePlaceholder')}
          heading={<Companion home={home} />}
        />
        <HomeTodosCard />
        {home.isDesktop && !isHandheld && <RecentMoments />}
        <WeeklyPanel />
        <ActivityHeatmapSection momentCount={momentCount} />
      </PageFrame>
      {width >= HOME_SPLIT_MIN_WIDTH && <HomeChatPanel homeWidth={width} />}
    </div>
  );
}
