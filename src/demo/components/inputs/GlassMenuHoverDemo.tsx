/*
 * Draws two ordinary menu buttons and lets `useSelectionLens` add its handlers and its lens to the
 * surrounding fieldset. The actions themselves come from the caller.
 */
import { useSelectionLens } from '#ui/glass/selectionLens.ts';
import { SettingsIcon, Trash2Icon } from '#ui/icons/icons.ts';

interface GlassMenuHoverDemoProps {
  onAction: () => void;
  onDelete: () => void;
}

/** Shows a menu in which a glass lens marks the row under the pointer. */
export function GlassMenuHoverDemo({ onAction, onDelete }: GlassMenuHoverDemoProps) {
  // Keep the same order as the buttons below: index 0 runs `onAction` and index 1 runs `onDelete`.
  const choices = [onAction, onDelete];
  const { bind, lens } = useSelectionLens<HTMLFieldSetElement>({
    enabled: true,
    selected: -1,
    // An index without an action is ignored.
    onSelect: (index) => choices[index]?.(),
  });
  return (
    <fieldset
      {...bind}
      aria-label="玻璃菜单悬停对照"
      lang="zh-CN"
      className="grid w-56 self-start rounded-md border border-line bg-panel p-1 shadow-lg"
    >
      {lens}
      <button type="button" className="vl-menu-row hover:bg-ink/5" onClick={onAction}>
        <SettingsIcon />
        菜单悬停示例
      </button>
      <button
        type="button"
        className="vl-menu-row text-danger hover:bg-danger/10"
        onClick={onDelete}
      >
        <Trash2Icon />
        删除菜单示例
      </button>
    </fieldset>
  );
}
