/** What a plugin answers, sooner or later, when a listener is added to it. */
export interface ListenerHandle {
  remove(): unknown;
}
