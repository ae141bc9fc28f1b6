/*
 * Shows the growth page with sample data, so that its layouts and feedback messages can be tried
 * out. The address holds the platform and the level, and the links at the top change only the
 * platform. The sample data and the chosen feedback are state of this page, so they outlast a
 * change of platform, while `GrowthCenterView` is mounted afresh.
 */
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { GrowthFeedbackToast } from '#features/growth/feedback/GrowthFeedbackToast.tsx';
import type { GrowthFeedbackRecord } from '#features/growth/feedback/records.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { ActivityCenterDemo } from './growth/ActivityCenterDemo.tsx';
import { type GrowthCenterForm, useGrowthCenterForm } from './growth/growthCenterForm.ts';
import { GrowthCenterView } from './growth/GrowthCenterView.tsx';
import { buildGrowthDemoHome, checkIn, checkInXp } from './growth/growthDemoHome.ts';
import { useSampleGrowth } from './growth/useSampleGrowth.ts';

const forms: Record<GrowthCenterForm, string> = { web: 'Web', android: 'Android', h5: 'H5' };
const formNames = Object.keys(forms) as GrowthCenterForm[];

type FeedbackKind = 'normal' | 'levelUp';
const feedbackLabels: Record<FeedbackKind, string> = {
  normal: '反馈 · 普通',
  levelUp: '反馈 · 升级',
};
const feedbackKinds = Object.keys(feedbackLabels) as FeedbackKind[];

/**
 * Stands outside the component, so that each render passes the same object to `useSampleGrowth`.
 */
const sample = { build: buildGrowthDemoHome, checkIn, xp: checkInXp };

/**
 * Builds a record that fits the chosen kind. A level-up earns 40 XP, goes from level 2 to 3 and
 * claims the rewards of level 3. The normal kind earns 15 XP, stays at level 3 and claims nothing.
 * The total comes from `home` as it is, without adding the earned XP.
 */
function demoGrowthFeedback(home: GrowthHome, kind: FeedbackKind): GrowthFeedbackRecord {
  const isLevelUp = kind === 'levelUp';
  return {
    feedback_id: isLevelUp ? 'demo-feedback-level-up' : 'demo-feedback',
    xp_earned: isLevelUp ? 40 : 15,
    total_xp: home.level.total_xp,
    level_before: isLevelUp ? 2 : 3,
    level_after: 3,
    new_claims: isLevelUp ? home.rewards.filter(({ level }) => level === 3) : [],
    streak_days: home.streak_days,
    source: 'task',
    read_at: undefined,
    created_at: new Date().toISOString(),
  };
}

/** Shows the growth page with sample data, in the layouts for the web, for Android and for narrow browsers. */
export default function GrowthDemoPage() {
  const { t } = useTranslation();
  const [parameters] = useSearchParams();
  // An unknown or missing name gives undefined, and then no platform button is marked as current.
  const platform = formNames.find((name) => name === parameters.get('platform'));
  // A missing, zero or non-numeric `lv` becomes undefined: `Number(null)` is 0 and `Number('x')`
  // is NaN, both falsy.
  const level = Number(parameters.get('lv')) || undefined;
  // In the other forms this page adds a heading for screen readers itself.
  const hasHeading = useGrowthCenterForm(platform) === 'web';
  const growth = useSampleGrowth(sample);
  // Holds only the kind. The record is built anew in each render, so it follows the current sample
  // data. The kind is also the key of the toast, so switching from one kind to the other mounts a
  // new toast.
  const [feedback, showFeedback] = useState<FeedbackKind>();
  // Keeps the level when the platform changes: with `lv=4`, the link for `h5` ends in
  // `?platform=h5&lv=4`.
  const addressOf = (form: GrowthCenterForm) =>
    `${appRoutes.growthDemo}?platform=${form}${level ? `&lv=${level}` : ''}`;

  return (
    <main className="mx-auto grid max-w-[1120px] grid-cols-1 gap-6 px-(--vl-ui2-gutter) py-6">
      <div className="flex flex-wrap items-center gap-x-5 gap-y-2 text-sm" lang="zh-CN">
        <Link to={appRoutes.componentsDemo} className="vl-reach text-muted hover:text-ink">
          ← 组件与材质
        </Link>
        <Badge tone="accent">DEMO · 模拟数据</Badge>
        <nav aria-label="形态" className="flex flex-wrap gap-1">
          {formNames.map((form) => (
            <Button
              key={form}
              asChild
              size="sm"
              variant={form === platform ? 'secondary' : 'ghost'}
              aria-current={form === platform ? 'page' : undefined}
            >
              <Link to={addressOf(form)}>{forms[form]}</Link>
            </Button>
          ))}
        </nav>
        <nav aria-label="成长反馈" className="flex flex-wrap gap-1">
          {feedbackKinds.map((kind) => (
            <Button
              key={kind}
              size="sm"
              variant={kind === feedback ? 'secondary' : 'ghost'}
              aria-pressed={kind === feedback}
              onClick={() => showFeedback(kind)}
            >
              {feedbackLabels[kind]}
            </Button>
          ))}
        </nav>
      </div>
      {!hasHeading && <h1 className="sr-only">{t('growth.title')}</h1>}
      {feedback && (
        <GrowthFeedbackToast
          key={feedback}
          feedback={demoGrowthFeedback(growth.home, feedback)}
          home={growth.home}
          onClose={() => showFeedback(undefined)}
        />
      )}
      <GrowthCenterView
        key={`${platform} ${level}`}
        {...growth}
        platform={platform}
        initialLevel={level}
        rewardSlot={<ActivityCenterDemo />}
      />
    </main>
  );
}
