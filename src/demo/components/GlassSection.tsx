/*
 * Renders the glass section: surfaces and tab bars on a backdrop that the user can change. The
 * chosen backdrop is the state of the section; its paint is looked up on each render and goes to
 * the three Backdrop boxes, so they change together. Each tab bar keeps its own selection inside
 * Interactive. The menu demo at the end reports its actions through toasts.
 */
import { useState, type ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { GlassSurface, type GlassMaterial } from '#ui/glass/GlassSurface.tsx';
import { LiquidTabBar } from '#ui/glass/LiquidTabBar.tsx';
import { CalendarIcon, MessageCircleIcon, MicIcon, PersonIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { DemoSection } from './DemoSection.tsx';
import { GlassMenuHoverDemo } from './inputs/GlassMenuHoverDemo.tsx';
import { PanelMaterialComparison } from './PanelMaterialComparison.tsx';
import { Interactive, Specimens } from './Specimens.tsx';

/**
 * The type and the component below share the name Backdrop. TypeScript keeps types and values
 * apart, so useState<Backdrop> means this union and <Backdrop> in JSX means the component.
 */
type Backdrop = 'spectrum' | 'accent' | 'neutral' | 'grid';

/**
 * Serves both as the tabs of the backdrop switch and as the lookup table for the paint. The paints
 * use CSS variables, so they follow the values in force where they are rendered. The 'grid' paint
 * stacks two repeating gradients, each with a 1px line followed by a gap up to 16px, which gives
 * squares with a 16px period.
 */
const glassBackdropOptions: { value: Backdrop; label: string; paint: string }[] = [
  {
    value: 'spectrum',
    label: '多彩色阶',
    paint:
      'linear-gradient(100deg, rgb(var(--vl-blue)), rgb(var(--vl-plum)), rgb(var(--vl-pink)), rgb(var(--vl-warn)), rgb(var(--vl-success)))',
  },
  {
    value: 'accent',
    label: '品牌绿',
    paint: 'linear-gradient(120deg, rgb(var(--brand-200)), rgb(var(--brand-600)))',
  },
  {
    value: 'neutral',
    label: '中性色',
    paint: 'linear-gradient(120deg, rgb(var(--neutral-200)), rgb(var(--neutral-700)))',
  },
  {
    value: 'grid',
    label: '折射网格',
    paint:
      'repeating-linear-gradient(0deg, rgb(var(--vl-line-strong)) 0 1px, transparent 1px 16px), repeating-linear-gradient(90deg, rgb(var(--vl-line-strong)) 0 1px, transparent 1px 16px)',
  },
];

/**
 * Each value is the material prop, the React key and the visible caption of a surface.
 */
const materials: GlassMaterial[] = ['regular', 'soft', 'clear'];

/**
 * The paint is a string picked at run time, so it goes into an inline style; Tailwind generates
 * only classes that it finds in the source.
 */
const Backdrop = ({ paint, children }: { paint: string; children: ReactNode }) => (
  <div
    className="flex w-full flex-wrap items-center gap-4 rounded-lg p-4 sm:gap-8 sm:p-8"
    style={{ background: paint }}
  >
    {children}
  </div>
);

export function GlassSection() {
  const { t } = useTranslation();
  const showToast = useToast();
  const [chosen, setChosen] = useState<Backdrop>('spectrum');
  // The assertion holds because each member of the union has an entry in the options. A new member
  // without an entry would still compile, but choosing it would make this destructuring throw.
  const { paint } = glassBackdropOptions.find(({ value }) => value === chosen)!;
  // Shared by both tab bars. Their initial values, 'record' and 'chat', must be values from this
  // list. The icons are passed as components, not as elements, so the bar can render them itself.
  const tabs = [
    { value: 'record', label: t('nav.record'), icon: MicIcon },
    { value: 'timeline', label: t('nav.timeline'), icon: CalendarIcon },
    { value: 'chat', label: t('nav.chat'), icon: MessageCircleIcon },
    { value: 'profile', label: t('nav.profile'), icon: PersonIcon },
  ];
  // Two strings are written as JSX expressions for a reason: the specimen name contains double
  // quotes, and '{false}' must show its braces as text instead of being evaluated. The two bars
  // get the same value, onChange and tabs props but separate Interactive wrappers, so choosing a
  // tab in one leaves the other alone. The delete action of the menu only shows a toast and
  // removes nothing.
  return (
    <DemoSection id="glass" hint="玻璃只用在浮于内容之上的控件；浏览器支持时边缘会折射背后的画面。">
      <SegmentedTabs
        label="背景"
        value={chosen}
        onChange={setChosen}
        tabs={glassBackdropOptions}
        className="w-96 max-w-full"
      />
      <Specimens name="GlassSurface">
        <Backdrop paint={paint}>
          {materials.map((material) => (
            <GlassSurface
              key={material}
              material={material}
              className="grid h-28 w-40 place-items-center"
            >
              {material}
            </GlassSurface>
          ))}
          <GlassSurface shape="capsule" className="px-6 py-3">
            capsule
          </GlassSurface>
          <GlassSurface shape="ellipse" className="grid size-24 place-items-center">
            ellipse
          </GlassSurface>
          <GlassSurface refraction={false} className="px-6 py-4">
            refraction={'{false}'}
          </GlassSurface>
        </Backdrop>
      </Specimens>
      <Specimens name="LiquidTabBar">
        <Backdrop paint={paint}>
          <Interactive initial="record">
            {(value, onChange) => (
              <LiquidTabBar
                {...{ value, onChange, tabs }}
                label="导航"
                className="w-88 max-w-full"
              />
            )}
          </Interactive>
        </Backdrop>
      </Specimens>
      <Specimens name={'LiquidTabBar variant="group"'}>
        <Backdrop paint={paint}>
          <Interactive initial="chat">
            {(value, onChange) => (
              <LiquidTabBar
                {...{ value, onChange, tabs }}
                variant="group"
                label="视图"
                className="w-112 max-w-full"
              />
            )}
          </Interactive>
        </Backdrop>
      </Specimens>
      <Specimens name="useSelectionLens">
        <GlassMenuHoverDemo
          onAction={() => showToast('菜单悬停示例', 'info')}
          onDelete={() => showToast('演示：没有删除任何内容', 'success')}
        />
      </Specimens>
      <PanelMaterialComparison />
    </DemoSection>
  );
}
