export type AlertButton = {
  text: string;
  /** "cancel" is also what dismissing the dialog does. */
  style?: 'default' | 'cancel' | 'destructive';
  /** In a prompt, receives the text typed. */
  onPress?: (text?: string) => void;
};

export type AlertRequest = {
  id: number;
  /** On whose behalf it was raised; a dialog of the app itself has none. */
  owner?: object;
  title?: string;
  message?: string;
  /** Without any, the host draws a single confirming one. */
  buttons: AlertButton[];
  /** May be dismissed without pressing a button. */
  cancelable: boolean;
  /** Present when the dialog asks for a text. */
  input?: { secure: boolean; placeholder?: string; value?: string };
};

export type AlertOptions = {
  title?: string;
  message?: string;
  buttons?: AlertButton[];
  cancelable?: boolean;
};

export type PromptOptions = AlertOptions & {
  secure?: boolean;
  placeholder?: string;
  /** What stands in the field at first. */
  value?: string;
};
