import { Component, type ReactNode } from 'react';

import { logError } from '@/lib/log';

type Props = { children: ReactNode };

/** Leaves out a row that can't be drawn, and no other. With each change of it another try is made. */
export class RowBoundary extends Component<Props, { hasFailed: boolean }> {
  state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  componentDidCatch(error: unknown) {
    logError(error);
  }

  componentDidUpdate({ children }: Props) {
    if (this.state.hasFailed && children !== this.props.children) this.setState({ hasFailed: false });
  }

  render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
