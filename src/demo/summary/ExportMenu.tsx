/*
 * Offers the export formats and reports the chosen kind through `onStart`; the export itself runs
 * elsewhere. The one `busy` value drives all the buttons: the kind that runs shows as loading, and
 * the others are disabled until it is undefined again.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  ChevronDownIcon,
  CopyIcon,
  FileTextIcon,
  type IconComponent,
  ImageIcon,
  PrinterIcon,
} from '#ui/icons/icons.ts';
import type { ExportKind } from './useSummaryExport.ts';

interface ExportMenuProps {
  /** The export that is running. */
  busy?: ExportKind;
  onStart: (kind: ExportKind) => void;
}

/** Shows a button for each export format. */
export function ExportMenu({ busy, onStart }: ExportMenuProps) {
  const { t } = useTranslation();
  // With `busy` at 'word', the Word button loads while 'copy' and also 'word2' are disabled, since
  // the kinds are compared exactly. With `busy` undefined, no button is loading or disabled.
  const button = (kind: ExportKind, label: string, Icon: IconComponent) => (
    <Button
      variant="secondary"
      size="sm"
      loading={busy === kind}
      disabled={busy !== undefined && busy !== kind}
      onClick={() => onStart(kind)}
    >
      <Icon size={15} />
      {label}
    </Button>
  );
  // The SVG export is an item in a menu, and the item has no busy state of its own. The trigger of
  // the menu therefore repeats the two conditions of `button` for 'svg'. A second format in this
  // menu would have to be added to both conditions.
  return (
    <div className="grid grid-cols-1 gap-2">
      <div className="flex flex-wrap gap-2">
        {button('copy', t('detail.copyFull'), CopyIcon)}
        {button('word', t('detail.exportWord'), FileTextIcon)}
        {button('markdown', t('detail.exportMarkdown'), FileTextIcon)}
        {button('image', '导出高清图片', ImageIcon)}
        {button('pdf', '导出矢量 PDF', PrinterIcon)}
        <DropdownMenu.Root>
          <DropdownMenu.Trigger>
            <Button
              variant="secondary"
              size="sm"
              loading={busy === 'svg'}
              disabled={busy !== undefined && busy !== 'svg'}
            >
              更多格式
              <ChevronDownIcon size={14} />
            </Button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content align="start">
            <DropdownMenu.Item onSelect={() => onStart('svg')}>导出 SVG 矢量图</DropdownMenu.Item>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
      </div>
      <p className="text-xs text-muted">
        高清图片会把完整内容合成一张长图；PDF 可放大阅读，请在打印窗口选择“另存为 PDF”。
      </p>
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2 text-xs text-muted">
        <span>新版模板试用：提示块不再用表格盒子，兼容更多查看器；上面的老版本保持不变。</span>
        {button('word2', '导出 Word · 新版', FileTextIcon)}
      </div>
    </div>
  );
}
