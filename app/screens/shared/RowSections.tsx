import { Fragment } from 'react';

import * as List from '@/ui/List';

export type Row = List.ListItemProps & { testID: string };

type Props = {
  sections: Row[][];
  /** Explains the last group, by a text's key. */
  info?: string;
};

/** Groups of rows, each row with a line above and below. */
export function RowSections({ sections, info }: Props) {
  const shown = sections.filter((rows) => rows.length > 0);
  return shown.map((rows) => (
    <List.Section key={rows[0]!.title}>
      <List.Separator />
      {rows.map((row) => (
        <Fragment key={row.title}>
          <List.Item {...row} />
          <List.Separator />
        </Fragment>
      ))}
      {info && rows === shown.at(-1) ? <List.Info info={info} /> : null}
    </List.Section>
  ));
}
