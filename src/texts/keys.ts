/** Every group of texts, one file a group. A new file in locales/ gets its line here. */
export interface TextTables {
  /**
   * Each member takes its type from a JSON file through `typeof import`, which exists for the type
   * checker only and loads nothing at run time. The member's name is the first part of its keys,
   * so renaming one changes every key below it. The Chinese files alone decide which keys exist.
   */
  announcements: typeof import('#locales/zh/announcements.json');
  appleSignIn: typeof import('#locales/zh/appleSignIn.json');
  assistant: typeof import('#locales/zh/assistant.json');
  chat: typeof import('#locales/zh/chat.json');
  chatInputLimit: typeof import('#locales/zh/chatInputLimit.json');
  /**
   * This group is also bundled in builtInTexts, along with `errors`, `login` and `recorder`, so
   * its texts are there before any table has been loaded.
   */
  common: typeof import('#locales/zh/common.json');
  conference: typeof import('#locales/zh/conference.json');
  datetime: typeof import('#locales/zh/datetime.json');
  desktopShell: typeof import('#locales/zh/desktopShell.json');
  detail: typeof import('#locales/zh/detail.json');
  download: typeof import('#locales/zh/download.json');
  enterprise: typeof import('#locales/zh/enterprise.json');
  errors: typeof import('#locales/zh/errors.json');
  feedback: typeof import('#locales/zh/feedback.json');
  growth: typeof import('#locales/zh/growth.json');
  homeGuide: typeof import('#locales/zh/homeGuide.json');
  impersonation: typeof import('#locales/zh/impersonation.json');
  info: typeof import('#locales/zh/info.json');
  invitation: typeof import('#locales/zh/invitation.json');
  knowledge: typeof import('#locales/zh/knowledge.json');
  legal: typeof import('#locales/zh/legal.json');
  login: typeof import('#locales/zh/login.json');
  microphone: typeof import('#locales/zh/microphone.json');
  miniProgramAuth: typeof import('#locales/zh/miniProgramAuth.json');
  moment: typeof import('#locales/zh/moment.json');
  nav: typeof import('#locales/zh/nav.json');
  notBuilt: typeof import('#locales/zh/notBuilt.json');
  onboard: typeof import('#locales/zh/onboard.json');
  passwordLogin: typeof import('#locales/zh/passwordLogin.json');
  products: typeof import('#locales/zh/products.json');
  projects: typeof import('#locales/zh/projects.json');
  record: typeof import('#locales/zh/record.json');
  recorder: typeof import('#locales/zh/recorder.json');
  recordingRecovery: typeof import('#locales/zh/recordingRecovery.json');
  schedule: typeof import('#locales/zh/schedule.json');
  sessionUi: typeof import('#locales/zh/sessionUi.json');
  settings: typeof import('#locales/zh/settings.json');
  share: typeof import('#locales/zh/share.json');
  skin: typeof import('#locales/zh/skin.json');
  smsConsent: typeof import('#locales/zh/smsConsent.json');
  speakerReview: typeof import('#locales/zh/speakerReview.json');
  stages: typeof import('#locales/zh/stages.json');
  summary: typeof import('#locales/zh/summary.json');
  timeline: typeof import('#locales/zh/timeline.json');
  timelineSelection: typeof import('#locales/zh/timelineSelection.json');
  topbar: typeof import('#locales/zh/topbar.json');
  ui2: typeof import('#locales/zh/ui2.json');
  /**
   * Groups may nest: "update.highlights.features" goes through an inner object of this file.
   */
  update: typeof import('#locales/zh/update.json');
  userMenu: typeof import('#locales/zh/userMenu.json');
  wechatBind: typeof import('#locales/zh/wechatBind.json');
}

/**
 * Collects the dotted paths to all texts in a table. The mapped type turns each member into its
 * path or paths, and the index at the end reads them out as one union. For example, { retry:
 * string; errors: { network: string } } gives "retry" | "errors.network".
 */
type KeysOf<Texts> = {
  /**
   * A string ends the path, and anything else is treated as a group and searched further, so the
   * tables should hold only strings and nested objects. `& string` drops number and symbol keys,
   * which couldn't be part of a dotted key here.
   */
  [Key in keyof Texts & string]: Texts[Key] extends string ? Key : `${Key}.${KeysOf<Texts[Key]>}`;
}[keyof Texts & string];

/** The key of a text, for example "common.retry". */
export type TextKey = KeysOf<TextTables>;

/** The group of texts that a key names, as it stands in the tables. */
export type TextsAt<Key extends string, Texts = TextTables> = Key extends keyof Texts
  ? Texts[Key]
  : Key extends `${infer Name extends keyof Texts & string}.${infer Below}`
    ? TextsAt<Below, Texts[Name]>
    : never;
