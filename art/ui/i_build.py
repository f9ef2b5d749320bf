import m_build  # The same hammer, in the folder of the items.
