/*
 * Renders a row of buttons with a glass lens over the selected one. The parent owns the selection:
 * `value` comes in, and a click, a key or a released drag reports a tab through `onChange`, even
 * if that tab is already selected. `useTabLens` gets the selected index and returns pointer
 * handlers, which sit on the bar because a drag crosses several tabs. It moves the lens through
 * the style of the selection span, which is as wide as one tab, so a shift of 100% is one tab.
 */
import type { KeyboardEvent, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { IconComponent } from '#ui/icons/icons.ts';
import { pressedDispersion } from './constants.ts';
import { GlassSurface } from './GlassSurface.tsx';
import { barInset, tabAfterKey } from './tabBarRules.ts';
import { useTabLens } from './useTabLens.ts';

interface LiquidTab<Value extends string = string> {
  /**
   * Also the React key of the tab, so two tabs must not share a value.
   */
  value: Value;
  label: ReactNode;
  icon?: IconComponent;
  /** Shown in place of the icon. */
  iconContent?: ReactNode;
  ariaLabel?: string;
  /** Called when the pointer or the focus reaches the tab, so that its content can be loaded in advance. */
  onIntent?: () => void;
}

export interface LiquidTabBarProps<Value extends string = string> {
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly LiquidTab<Value>[];
  className?: string | undefined;
  label: string;
  /**
   * `bar` renders a `nav` and marks the selected tab with `aria-current`. `group` renders a `div`
   * whose buttons have `aria-pressed`.
   */
  variant?: 'bar' | 'group';
}

/** A row of tabs. A glass lens marks the selected tab, and the user can drag the lens to another tab. */
export function LiquidTabBar<Value extends string>({
  value,
  onChange,
  tabs,
  className,
  label,
  variant = 'bar',
}: LiquidTabBarProps<Value>) {
  const isBar = variant === 'bar';
  // A value that matches no tab gives -1, which becomes 0, so the lens then marks the first tab.
  const selected = Math.max(
    tabs.findIndex((tab) => tab.value === value),
    0,
  );
  const animated = !useReducedMotion();
  const choose = (index: number) => onChange(tabs[index]!.value);
  const lens = useTabLens({ selected, tabs: tabs.length, animated, onChoose: choose });

  // Moves from the tab that received the key. Other keys keep their default action, so Enter still
  // clicks the button.
  function moveByKey(event: KeyboardEvent<HTMLElement>, index: number) {
    const next = tabAfterKey(event.key, index, tabs.length);
    if (next === undefined) return;
    event.preventDefault();
    choose(next);
    // The lookup by index relies on the tabs being the only buttons in the bar.
    event.currentTarget.parentElement!.querySelectorAll('button')[next]!.focus();
  }

  const Bar = isBar ? 'nav' : 'div';
  return (
    <Bar
      className={cn('vl-liquid-tabs', className)}
      role={isBar ? undefined : 'group'}
      aria-label={label}
      data-variant={variant}
      data-dragging={lens.pressed || undefined}
      {...lens.drag}
    >
      <GlassSurface
        as="span"
        material="clear"
        shape="capsule"
        className="vl-liquid-tabs__surface"
        aria-hidden
      />
      <span
        ref={lens.selection}
        className="vl-liquid-tabs__selection"
        style={{ width: `calc((100% - ${2 * barInset}px) / ${tabs.length})` }}
        data-pressed={lens.pressed || undefined}
        aria-hidden
      >
        <GlassSurface
          as="span"
          shape="lens"
          material="clear"
          className="vl-liquid-tabs__lens"
          blur={lens.pressed ? 0 : undefined}
          dispersion={lens.pressed && animated ? pressedDispersion : 0}
        >
          <span className="vl-liquid-tabs__glint" />
        </GlassSurface>
      </span>
      {tabs.map((tab, index) => (
        <button
          key={tab.value}
          type="button"
          className="vl-liquid-tabs__tab"
          aria-label={tab.ariaLabel}
          aria-current={isBar && index === selected ? 'page' : undefined}
          aria-pressed={isBar ? undefined : index === selected}
          data-selected={index === lens.nearest || undefined}
          onClick={(event) => {
            // A press has already chosen its tab on release, before the click arrives. Choosing
            // again would call `onChange` twice.
            if (!lens.isAfterRelease(event)) choose(index);
          }}
          onKeyDown={(event) => moveByKey(event, index)}
          onPointerEnter={tab.onIntent}
          onPointerDown={tab.onIntent}
          onFocus={tab.onIntent}
        >
          {tab.iconContent ?? (tab.icon && <tab.icon size={isBar ? 20 : 16} />)}
          <span>{tab.label}</span>
        </button>
      ))}
    </Bar>
  );
}
