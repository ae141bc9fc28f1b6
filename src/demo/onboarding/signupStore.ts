import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The visitor's answers in the onboarding demo. */
export interface DemoSignup {
  nickname: string;
  job: string | null;
  /** Names of topics, in the order in which the visitor chose them. */
  focus: string[];
  hobbies: string[];
}

/** Sample answers, used if the visitor has not answered any question. */
export const sampleSignup: DemoSignup = {
  nickname: '林悦',
  job: '产品经理',
  focus: ['职场与效率', '科技与前沿', '学习与研究'],
  hobbies: ['阅读', '播客', '旅行'],
};

interface DemoSignupState {
  signup: DemoSignup | null;
  isColdStartRequested: boolean;
}

const initialState = (): DemoSignupState => ({ signup: null, isColdStartRequested: false });

/** Passes the answers of the onboarding demo to the persona demo. They are lost when the page is closed. */
export const useDemoSignupStore = createSessionStore(initialState, (set, get) => ({
  save: (signup: DemoSignup): void =>
    set({ signup: { ...signup, focus: [...signup.focus], hobbies: [...signup.hobbies] } }),

  /** Makes the persona demo begin with its questions. */
  requestColdStart: (): void => set({ isColdStartRequested: true }),

  /** Returns whether the persona demo should begin with its questions. Further calls return false. */
  takeColdStartRequest(): boolean {
    const { isColdStartRequested } = get();
    if (isColdStartRequested) set({ isColdStartRequested: false });
    return isColdStartRequested;
  },
}));
