interface SectionLink {
  /** The id of the section's element on the page. */
  id: string;
  label: string;
}

/** The sections of the components page, in their order on the page. */
export const demoSections: readonly (SectionLink & { children?: readonly SectionLink[] })[] = [
  { id: 'sidebar', label: '菜单栏' },
  { id: 'settings', label: '设置预览' },
  { id: 'charts', label: '渐变图表' },
  { id: 'glass', label: '玻璃与空间' },
  { id: 'controls', label: '按钮与表单' },
  { id: 'states', label: '状态总览' },
  {
    id: 'feedback',
    label: '反馈与浮层',
    children: [
      { id: 'recording-source', label: '录音来源' },
      { id: 'voiceprint-enrollment', label: '声纹样本确认' },
      { id: 'layers', label: '浮层分层' },
    ],
  },
  { id: 'content', label: '内容组件' },
  { id: 'motion', label: '切换与过渡' },
  { id: 'radix', label: '会议组件' },
];

export const sectionIds = demoSections.flatMap(({ id, children = [] }) => [
  id,
  ...children.map((child) => child.id),
]);
