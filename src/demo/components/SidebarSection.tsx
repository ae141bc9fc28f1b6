/*
 * Shows the parts of a sidebar: a resizable list of records, two menus and the language controls.
 * The resizable panel owns its width and selection, and the list and the handle report changes
 * back to it through callbacks. The menus need no state in the section itself, because the one
 * with choices gets its value from `Live`.
 */
import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { Menu } from '#ui/base/Menu.tsx';
import { List } from '#ui/common/List.tsx';
import { ListRow } from '#ui/common/ListRow.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { EllipsisIcon, MicIcon, PencilIcon, ShareIcon, Trash2Icon } from '#ui/icons/icons.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { LanguageSwitcher } from '#ui/page/LanguageSwitcher.tsx';
import { DemoSection } from './DemoSection.tsx';
import { Example, Live, Specimens } from './Specimens.tsx';

/**
 * Titles serve as React keys and as the identity of the selected row, so they must differ from
 * each other. The first one is also the initial selection and the label of the first menu.
 */
const records = ['本周产品讨论', '导入的访谈录音', '与设计团队一起回顾第三季度的用户反馈和路线图'];

function ResizablePanel() {
  const { t } = useTranslation();
  // The width in pixels, applied as an inline style to the card. `onReset` repeats the number 280,
  // so a new default has to be changed in both places.
  const [width, setWidth] = useState(280);
  const [selected, setSelected] = useState(records[0]);
  // The limits go to the handle and are applied again in `onResize`, so the stored width stays in
  // range whatever width is asked for: 400 becomes 340, 120 becomes 200, and 300 is kept.
  const bounds = { min: 200, max: 340 };
  // Only the second row has a description, so rows with and without one can be compared. The meta
  // text is built from the index and reads 01:24, 02:24 and 03:24.
  return (
    <div className="vl-card relative max-w-full p-2" style={{ width }}>
      <List label="最近">
        {records.map((title, index) => (
          <ListRow
            key={title}
            leading={<MicIcon size={16} />}
            title={title}
            description={index === 1 ? t('ui2.sectionHint') : undefined}
            meta={`0${index + 1}:24`}
            selected={title === selected}
            onOpen={() => setSelected(title)}
          />
        ))}
      </List>
      <ResizeHandle
        edge="end"
        width={width}
        {...bounds}
        label="调整宽度"
        onResize={(wanted) => setWidth(Math.min(bounds.max, Math.max(bounds.min, wanted)))}
        onReset={() => setWidth(280)}
      />
    </div>
  );
}

export function SidebarSection() {
  const { t } = useTranslation();
  // In the second menu, `Live` passes the current value and its setter to the render function, and
  // both are spread into `Menu.Choices`. The value starts at "all", which therefore has to match
  // one of the choices. `Example` builds its caption from the props of its child, so the two
  // language controls, which have none, get an empty caption.
  return (
    <DemoSection id="sidebar" hint="拖动右边缘调整宽度，双击恢复默认。">
      <Specimens name="List, ListRow, ResizeHandle">
        <ResizablePanel />
      </Specimens>
      <Specimens name="Menu">
        <Menu.Root>
          <Menu.Trigger asChild>
            <Button variant="secondary">
              <EllipsisIcon size={16} />
              {t('common.edit')}
            </Button>
          </Menu.Trigger>
          <Menu.Content>
            <Menu.Label>{records[0]}</Menu.Label>
            <Menu.Item icon={<PencilIcon size={16} />} shortcut="F2">
              {t('common.edit')}
            </Menu.Item>
            <Menu.Item icon={<ShareIcon size={16} />} disabled>
              {t('common.share')}
            </Menu.Item>
            <Menu.Separator />
            <Menu.Item icon={<Trash2Icon size={16} />} danger>
              {t('common.delete')}
            </Menu.Item>
          </Menu.Content>
        </Menu.Root>
        <Live initial="all">
          {(value, onValueChange) => (
            <Menu.Root>
              <Menu.Trigger asChild>
                <Button variant="outline">{t('common.view')}</Button>
              </Menu.Trigger>
              <Menu.Content>
                <Menu.Choices {...{ value, onValueChange }}>
                  <Menu.Choice value="all">{t('common.all')}</Menu.Choice>
                  <Menu.Choice value="done">{t('common.done')}</Menu.Choice>
                  <Menu.Choice value="saved" disabled>
                    {t('common.saved')}
                  </Menu.Choice>
                </Menu.Choices>
              </Menu.Content>
            </Menu.Root>
          )}
        </Live>
      </Specimens>
      <Specimens name="LanguageMenu, LanguageSwitcher">
        <Example>
          <LanguageMenu />
        </Example>
        <Example>
          <LanguageSwitcher />
        </Example>
      </Specimens>
    </DemoSection>
  );
}
