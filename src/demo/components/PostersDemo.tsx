/*
 * Offers two buttons that open the quote poster sheet and the profile share sheet, both filled
 * with fixed sample data. One state value names the open sheet, and each sheet compares it with
 * its own name.
 */
import { useState } from 'react';
import { ProfileShareSheet } from '#features/sharing/profilePoster/ProfileShareSheet.tsx';
import { QuotePosterSheet } from '#features/sharing/QuotePosterSheet.tsx';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Specimens } from './Specimens.tsx';

/**
 * Spread whole onto ProfileShareSheet, so the field names must match its props. The percentages
 * add up to 100 (42 + 31 + 27). The as const on each function name keeps the literal type instead
 * of widening it to string.
 */
const portrait = {
  name: '林悦',
  personality: {
    title: '爱追问的水獭',
    sentence: '先把问题翻到底，再轻轻松松地游向答案。',
    tags: ['好奇', '有条理', '会倾听'],
  },
  image: <img src="/images/demo-green/forest-light.webp" alt="" className="rounded-[48px]" />,
  startingPoint: '把工具图书馆办成街区里人人都用得上的地方',
  shares: [
    { function: 'exploration' as const, percent: 42 },
    { function: 'decision' as const, percent: 31 },
    { function: 'relationship_emotion' as const, percent: 27 },
  ],
  focus: ['社区', '观鸟', '春季通讯', '搬迁'],
  keywords: ['车床', '湿地', '志愿者'],
};

/** Shows the posters that users create from a quote or from their profile. */
export function PostersDemo() {
  // Undefined means that neither sheet is open. A single value, instead of two booleans, makes it
  // impossible for both to be open.
  const [open, setOpen] = useState<'quote' | 'profile'>();
  const close = () => setOpen(undefined);
  // The share address is built from location.origin during rendering, so this component needs a
  // browser environment.
  return (
    <Specimens name="QuotePosterSheet, ProfileShareSheet">
      <Button variant="secondary" onClick={() => setOpen('quote')}>
        quote
      </Button>
      <Button variant="secondary" onClick={() => setOpen('profile')}>
        profile
      </Button>
      <QuotePosterSheet
        open={open === 'quote'}
        onClose={close}
        momentId={0}
        title="周六去湿地观鸟"
        quote="下雨就改到下周日。鸟不会介意，我们也不该介意。"
        presetShareUrl={`${location.origin}${appRoutes.shareDemo}`}
      />
      <ProfileShareSheet open={open === 'profile'} onClose={close} {...portrait} />
    </Specimens>
  );
}
