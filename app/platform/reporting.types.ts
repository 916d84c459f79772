export type ReportEntry =
  | { kind: 'error'; name: string; message: string; stack?: string; details: Record<string, unknown> }
  | { kind: 'event'; name: string; params?: Record<string, unknown> }
  | { kind: 'screen'; name: string };

export type KeptEntry = ReportEntry & { at: number };

/** Where an operator may send what the app reports about itself. */
export type ReportSink = (entry: KeptEntry) => void;

export type Reporting = {
  /** Frees an entry of secrets, keeps it among the latest ones in memory and answers what was kept. */
  record(entry: ReportEntry): KeptEntry;
  /** Hands a kept entry to the sink; without a sink nothing leaves the device. */
  send(entry: KeptEntry): void;
  /** The latest entries, oldest first. */
  latest(): readonly KeptEntry[];
  setSink(sink: ReportSink | undefined): void;
};
