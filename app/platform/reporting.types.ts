export type ReportEntry =
  | { kind: 'error'; name: string; message: string; stack?: string; details: Record<string, unknown> }
  | { kind: 'event'; name: string; params?: Record<string, unknown> }
  | { kind: 'screen'; name: string };

/** Where an operator may send what the app reports about itself. */
export type ReportSink = (entry: ReportEntry & { at: number }) => void;
