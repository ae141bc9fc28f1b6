/*
 * Renders the nature design of the growth page from sample data. The functions in `sample` go to
 * `useSampleGrowth`, and whatever the hook returns is spread unchanged into the view, so the page
 * holds no state itself.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { useSampleGrowth } from './growth/useSampleGrowth.ts';
import { NatureGrowthView } from './natureGrowth/NatureGrowthView.tsx';
import { buildNatureDemoHome, checkIn, checkInXp } from './natureGrowth/natureHome.ts';

/**
 * Built once outside the component, so the hook gets the same object on each render.
 */
const sample = { build: buildNatureDemoHome, checkIn, xp: checkInXp };

/** Shows an alternative design of the growth page, to compare with the present one. */
export default function GrowthNatureDemoPage() {
  const growth = useSampleGrowth(sample);
  return (
    <main className="mx-auto grid max-w-[1120px] grid-cols-1 gap-6 px-(--vl-ui2-gutter) py-6">
      <div className="flex flex-wrap items-center gap-4 text-sm" lang="zh-CN">
        <Badge tone="accent">DEMO · 自然系方案 · 模拟数据</Badge>
        <Link to={appRoutes.growthDemo} className="vl-reach text-muted hover:text-ink">
          对比现版
        </Link>
      </div>
      <NatureGrowthView {...growth} />
    </main>
  );
}
