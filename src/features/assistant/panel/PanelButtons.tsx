/*
 * Draws the panel's icon buttons from props alone: a click only calls back, and the icons change
 * once the parent passes new props.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  ChevronDownIcon,
  ChevronUpIcon,
  type IconComponent,
  PanelRightIcon,
  PictureInPicture2Icon,
  XIcon,
} from '#ui/icons/icons.ts';

interface PanelButtonsProps {
  /**
   * Also true for a panel in a separate window, so `PanelWindow` offers docking there too.
   */
  floating: boolean;
  /**
   * Has no effect while `floating` is false, because a docked panel gets no collapse button.
   */
  collapsed: boolean;
  onToggleFloating: () => void;
  onToggleCollapsed: () => void;
  onClose: () => void;
}

/** Shows the buttons that float, collapse and close the panel. */
export function PanelButtons({
  floating,
  collapsed,
  onToggleFloating,
  onToggleCollapsed,
  onClose,
}: PanelButtonsProps) {
  const { t } = useTranslation();
  // A plain function, because a component defined during render would be a new type each time, and
  // its buttons would remount and lose focus.
  const button = (label: string, Icon: IconComponent, onClick: () => void) => (
    <Button variant="ghost" size="icon-sm" aria-label={label} tooltip onClick={onClick}>
      <Icon size={17} />
    </Button>
  );
  return (
    <>
      {floating
        ? button(t('assistant.dock'), PanelRightIcon, onToggleFloating)
        : button(t('assistant.float'), PictureInPicture2Icon, onToggleFloating)}
      {floating &&
        (collapsed
          ? button(t('assistant.expand'), ChevronUpIcon, onToggleCollapsed)
          : button(t('common.collapse'), ChevronDownIcon, onToggleCollapsed))}
      {button(t('assistant.close'), XIcon, onClose)}
    </>
  );
}
