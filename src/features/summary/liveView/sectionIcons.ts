/*
 * Chooses an icon for a section from words in its heading, in Chinese or English. Patterns are
 * tried from top to bottom, so their order matters: "Overview of risks" gets the alert icon,
 * because the pattern with `risk` comes before the one with `overview`.
 */
import {
  AlertIcon,
  CalendarClockIcon,
  CircleCheckBigIcon,
  CircleQuestionMarkIcon,
  type IconComponent,
  LayoutGridIcon,
  LightbulbIcon,
  ListChecksIcon,
  ListTodoIcon,
  MessageSquareTextIcon,
  RouteIcon,
  Table2Icon,
  UsersIcon,
} from '#ui/icons/icons.ts';

/** The first pattern that matches the heading of a section decides its icon. */
const icons: [RegExp, IconComponent][] = [
  [/表格|对比|数据|table/i, Table2Icon],
  [/卡片|模块|分类|card|grid/i, LayoutGridIcon],
  [/时间|阶段|进度|计划|timeline|schedule/i, CalendarClockIcon],
  [/待办|行动|任务|下一步|todo|action/i, ListTodoIcon],
  [/决定|结论|决策|decision/i, CircleCheckBigIcon],
  [/风险|问题|阻塞|risk|issue/i, AlertIcon],
  [/疑问|问答|question/i, CircleQuestionMarkIcon],
  [/人物|发言|成员|参与|speaker|people/i, UsersIcon],
  [/观点|建议|想法|洞察|idea|insight/i, LightbulbIcon],
  [/原话|反馈|讨论|quote|feedback/i, MessageSquareTextIcon],
  [/流程|路线|路径|flow|route/i, RouteIcon],
  [/要点|重点|摘要|概览|summary|overview/i, ListChecksIcon],
];

/**
 * Returns undefined if no pattern matches, and the section then has no icon.
 */
export const sectionIcon = (heading: string): IconComponent | undefined =>
  icons.find(([words]) => words.test(heading))?.[1];
