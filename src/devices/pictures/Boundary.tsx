import { Component, type ReactNode } from "react";

interface Props {
  onError?: (failure: unknown) => void;
  /** Stands in the place of children that failed. */
  fallback?: ReactNode;
  children: ReactNode;
}

/** Around what is drawn from somebody else's design: when that fails, nothing else does. */
export class Boundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(failure: unknown) {
    this.props.onError?.(failure);
  }

  override render() {
    return this.state.hasFailed ? this.props.fallback : this.props.children;
  }
}
